import type { ComponentType, ReactNode } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

// Links of schemes of our own, as in "[nginx](kube-resource://…)", are drawn by whoever knows the scheme.

/** The formatter of links for a scheme: it makes of a link's target what its component is given. */
export const markdownLinkProtocolFormatterInjectionToken = getInjectionToken2<
  () => (target: string) => string
>({ id: "markdown-link-protocol-formatter", cardinality: "zero-or-many" })((scheme: string) =>
  getInjectionToken2<() => (target: string) => string>({
    id: `markdown-link-protocol-formatter-${scheme}`,
    speciality: scheme,
    cardinality: "zero-or-one",
  })(),
);

type LinkComponent = ComponentType<{ readonly href: string; readonly children?: ReactNode }>;

/** The component that draws links of a scheme. */
export const markdownLinkProtocolComponentInjectionToken = getInjectionToken2<() => LinkComponent>({
  id: "markdown-link-protocol-component",
  cardinality: "zero-or-many",
})((scheme: string) =>
  getInjectionToken2<() => LinkComponent>({
    id: `markdown-link-protocol-component-${scheme}`,
    speciality: scheme,
    cardinality: "zero-or-one",
  })(),
);
