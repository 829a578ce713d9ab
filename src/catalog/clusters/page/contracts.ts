import type { ComponentProps } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { Div } from "#ui/elements/elements.ts";

/** The image that the user has given a cluster, or a sign in the cluster's colour. */
export const ClusterIcon = getInjectionTokenComponent2<
  ComponentProps<typeof Div> & { readonly clusterId: string }
>({ id: "cluster-icon-component" })();
