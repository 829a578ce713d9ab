import type { ComponentType } from "react";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// What can be done with an object of a cluster: in the menu of its row, and in the toolbar of its details

/** Where a menu is drawn, and for which cluster. */
export type KubeObjectMenuPlace = {
  readonly clusterId: string;
  readonly itemFor: "list" | "toolbar";
};

export type KubeObjectMenuItem = {
  readonly id: string;
  readonly kind: "action";
  readonly labelText: string;
  readonly Icon: ComponentType<{ readonly $size?: TShirtSize }>;
  readonly orderNumber: number;
  /** The item whose menu it stands in. */
  readonly parentId?: string | undefined;
  /** Tells of its own failures. An item with a menu of its own may do without. */
  readonly onClick?: (() => unknown) | undefined;
  readonly isVisible?: Reactive<boolean> | undefined;
  readonly isEnabled?: Reactive<boolean> | undefined;
};

/** An empty list for an object that there is nothing to do with. Called anew whenever the object changes. */
export type KubeObjectMenuItemFactory = (
  object: KubeObject,
) => KubeObjectMenuItem | readonly KubeObjectMenuItem[];

/**
 * Adds to the menus of objects:
 *
 *     export const evictPodMenuItemInjectable = getInjectable({
 *       id: "evict-pod-menu-item",
 *       injectionToken: kubeObjectMenuItemInjectionToken,
 *       lifecycle: kubeObjectMenuItemLifecycle,
 *       instantiate: (di, { clusterId, itemFor }) => (object) => isPod(object) ? { … } : [],
 *     });
 */
export const kubeObjectMenuItemInjectionToken = getInjectionToken<
  KubeObjectMenuItemFactory,
  KubeObjectMenuPlace
>({ id: "kube-object-menu-item" });

/** One instance for each cluster and place. */
export const kubeObjectMenuItemLifecycle =
  getKeyedSingletonLifecycleForObject<KubeObjectMenuPlace>()("clusterId", "itemFor")();

export type ObjectOfMenu = { readonly clusterId: string; readonly object: KubeObject };

export const kubeObjectMenuKind = getDropDownMenuKind<ObjectOfMenu>()("kube-object-menu");

type MenuProps = ClusterTab & { readonly object: KubeObject };

/** The button at the end of an object's row. */
export const kubeObjectListMenuComponentInjectionToken = getInjectionToken<
  ComponentType<MenuProps>
>({ id: "kube-object-list-menu-component" });

// For what the items do

/** Closes the details that an action was started from, and that there is no use in after it. */
export const leaveDetailsInjectionToken = getInjectionToken2<
  (place: KubeObjectMenuPlace) => (object: KubeObject) => Promise<void>
>({ id: "leave-details", cardinality: "one" })();
