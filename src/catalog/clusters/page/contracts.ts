import type { IComputedValue } from "mobx";
import type { ComponentProps } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Div } from "#ui/elements/elements.ts";

/** The image that the user has given a cluster, or a sign in the cluster's colour. */
export const ClusterIcon = getInjectionTokenComponent2<
  ComponentProps<typeof Div> & { readonly clusterId: string }
>({ id: "cluster-icon-component" })();

/** The choices that users have for the icon of a cluster. */
export const iconChoicesInjectionToken = getInjectionToken2<
  (clusterId: string) => {
    readonly upload: () => void;
    /** The system's picker opens at the position. */
    readonly pickColour: (position: { readonly x: number; readonly y: number }) => void;
    readonly reset: () => void;
    readonly isChosen: IComputedValue<boolean>;
  }
>({ id: "cluster-icon-choices", cardinality: "one" })();
