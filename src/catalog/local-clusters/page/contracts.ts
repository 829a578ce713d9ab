import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { localKubeConfigsKind } from "#kube/kubeconfigs/contracts.ts";

/** Takes the place of the menu that the button for adding kubeconfigs opens, while it is enabled. */
export const onAddKubeconfigsButtonClickInjectionToken = getInjectionToken2<
  () => { readonly enabled: IComputedValue<boolean>; readonly handler: () => unknown }
>({ id: "on-add-kubeconfigs-button-click", cardinality: "zero-or-many" })();

/** Adds a row to the menu of the folder "Local Kubeconfigs". */
export const getLocalKubeConfigsMenuItemInjectableBunch = (item: {
  readonly id: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly entity: Entity }>;
}) =>
  getEntityMenuItemInjectableBunch({
    ...item,
    appliesTo: { apiVersion: entityApiVersion, kind: localKubeConfigsKind },
  });
