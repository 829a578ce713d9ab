import type { ComponentType, ReactNode } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken, getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  markdownLinkProtocolComponentInjectionToken,
  markdownLinkProtocolFormatterInjectionToken,
} from "#ui/components/markdown/contracts.ts";

// Links to what is in the application, in the answers of assistants

export type LinkDirective = {
  /** The scheme of the links. */
  readonly kind: string;
  readonly title: string;
  /** The rules by which a model writes them. */
  readonly description: string;
  readonly examples: readonly { readonly input: string; readonly output: string }[];
};

export const aiChatAssistantMessageLinkDirectiveInjectionToken = getInjectionToken<LinkDirective>({
  id: "ai-chat-assistant-message-link-directive",
});

export type KubeResourceLink = {
  readonly clusterId: string;
  readonly kind: string;
  readonly apiVersion: string;
  readonly name: string;
  readonly namespace?: string | undefined;
  /** Only for instances of custom resources: "helmreleases". */
  readonly pluralResourceName?: string | undefined;
};

/** The target of a link to an object. */
export const toKubeResourceHref = ({ pluralResourceName, ...link }: KubeResourceLink): string => {
  const parameters = Object.entries({
    ...link,
    isCrd: String(Boolean(pluralResourceName)),
    pluralResourceName,
  }).filter(([, value]) => value !== undefined);

  return `kube-resource://?${new URLSearchParams(parameters as [string, string][])}`;
};

/** Shows the details of the object that a link names in its query. Rejects where it names none. */
export const openKubeDetailsPanelByHrefInjectionToken = getServiceInjectionToken<
  (href: string) => Promise<void>
>("open-kube-details-panel-by-href");

const isLinkBunch = Symbol("is-assistant-message-response-link-bunch");

export const isAssistantMessageResponseLinkBunch = (value: unknown): boolean =>
  typeof value === "object" && value !== null && isLinkBunch in value;

/** Lets models write links of a kind, and draws them. */
export const getAssistantMessageResponseLinkBunch = ({
  LinkComponent,
  ...directive
}: LinkDirective & {
  readonly LinkComponent: ComponentType<{ readonly href: string; readonly children?: ReactNode }>;
}) => {
  const { kind } = directive;

  return Object.assign(
    getInjectableBunch({
      directive: getInjectable({
        id: `ai-chat-assistant-message-link-directive-for(${kind})`,
        injectionToken: aiChatAssistantMessageLinkDirectiveInjectionToken,
        instantiate: () => directive,
      }),
      formatter: getInjectable({
        id: `markdown-link-protocol-formatter-for(${kind})`,
        injectionToken: markdownLinkProtocolFormatterInjectionToken.for(kind),
        instantiate: () => (target: string) => target,
      }),
      component: getInjectable({
        id: `markdown-link-protocol-component-for(${kind})`,
        injectionToken: markdownLinkProtocolComponentInjectionToken.for(kind),
        instantiate: () => LinkComponent,
      }),
    }),
    { [isLinkBunch]: true },
  );
};
