/*
 * Gathers what contributed factories offer for a Kubernetes object and shapes it into a menu of
 * two levels. Each factory is called with the newest known state of the object, the visible items
 * are put in order, and those with a parent are hung below it. The result is a computed, so it
 * follows changes of the object, of the contributions and of what the factories read. The rows of
 * the drop-down menu are made from it, while the toolbar and the command palette read the same
 * computed items and draw them their own way.
 */
import { computed, type IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isEnabled, isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { asReactive, withoutLaterOnes } from "#core/utilities/reactive/reactive.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import {
  dropDownMenu,
  dropDownMenuItemInjectionToken,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuSubMenu,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  type KubeObjectMenuItem,
  type KubeObjectMenuPlace,
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  kubeObjectMenuKind,
} from "../contracts.ts";

/** An item, with those that stand in its own menu. */
export type ItemWithChildren = {
  readonly item: KubeObjectMenuItem;
  readonly children: readonly KubeObjectMenuItem[];
};

/** The menu items of an object as it is now. The object given may have changed since. */
export const kubeObjectMenuItemsInjectable = getInjectable({
  id: "kube-object-menu-items",
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place: KubeObjectMenuPlace) => {
    const factories = di.inject(computedInjectManyWithMetaInjectionToken)(
      kubeObjectMenuItemInjectionToken,
      place,
    );
    const tellOfFailure = di.inject(tellOfContributionFailureInjectable);
    // Kept beside the computeds and not in them, so that neither a recomputation nor a second menu
    // from the same instance tells again. An id stays in here: a contribution that failed for one
    // object is not told of when it fails for another.
    const failed = new Set<string>();
    const apiManager = asReactive(
      di.inject(apiManagerInjectionToken, { clusterId: place.clusterId }),
    );

    /** Whoever fails for an object leaves its menu to the others, and is told of once. */
    const getItemsFor =
      (object: KubeObject) =>
      ({ instance: getItems, meta: { id } }: ReturnType<typeof factories.get>[number]) => {
        try {
          // A factory may give one item or a list, and both end up as a list: x becomes [x], [x,
          // y] stays as it is, and [] adds nothing. The visibility check stands inside the try, so
          // an error thrown there also costs just this contribution its items.
          return [getItems(object)].flat().filter(isVisible);
        } catch (error) {
          if (!failed.has(id)) {
            failed.add(id);
            tellOfFailure(error, { surface: "kube-object-menu-item", id });
          }

          return [];
        }
      };

    return (
      object: KubeObject,
      { withLaterOnes = true } = {},
    ): IComputedValue<readonly ItemWithChildren[]> => {
      // Decided once per call. An open menu must not shift under the pointer, so it keeps to the
      // factories present now, though the items that these give may still change.
      const present = withLaterOnes
        ? factories
        : withoutLaterOnes(factories, ({ instance }) => instance);

      return computed(() => {
        // Looked up anew at each recomputation, because the store may hold a newer object under
        // the same link. The given one stands in while the API manager has not arrived, or when
        // there is no store or no such object in it.
        const { selfLink } = object;
        const current = apiManager.get()?.getStore(selfLink)?.getByPath(selfLink) ?? object;
        const items = orderByOrderNumber(present.get().flatMap(getItemsFor(current)));

        // The list is already in order, so the top level and each group of children keep that
        // order. Just two levels come out: of a, b with parent a, and c with parent b, the result
        // is a with [b], and c appears nowhere. An item whose parent is absent is left out
        // likewise.
        return items
          .filter(({ parentId }) => parentId === undefined)
          .map((item) => ({
            item,
            children: items.filter(({ parentId }) => parentId === item.id),
          }));
      });
    };
  },
});

/**
 * An item with children opens a sub menu and its own onClick is not used. Without children it is a
 * plain action, even if it has no onClick, in which case a click does nothing.
 */
const Row = observer(({ item, children }: ItemWithChildren) => {
  const { Icon, labelText, onClick } = item;

  return children.length > 0 ? (
    <DropDownMenuSubMenu
      Icon={Icon}
      $enabled={isEnabled(item)}
      menu={dropDownMenu(subMenuKind, { data: children })}
    >
      {labelText}
    </DropDownMenuSubMenu>
  ) : (
    <DropDownMenuAction Icon={Icon} $enabled={isEnabled(item)} $onClick={() => onClick?.()}>
      {labelText}
    </DropDownMenuAction>
  );
});

const toRow = ({ item, children }: ItemWithChildren) => ({
  id: item.id,
  orderNumber: item.orderNumber,
  Component: Row,
  componentProps: { item, children },
});

/**
 * Row uses this constant although it is defined further down. That works because Row reads it when
 * it renders, after the whole module has been evaluated.
 */
export const subMenuKind =
  getDropDownMenuKind<readonly KubeObjectMenuItem[]>()("kube-object-sub-menu");

export const rowsOfSubMenu = getDropDownMenuItemsInjectableBunch({
  id: "kube-object-sub-menu-rows",
  kind: subMenuKind,
  // Passing no children turns each entry into a plain action, so a sub menu never opens another
  // one.
  instantiate: () => (items) => items.map((item) => toRow({ item, children: [] })),
});

export const rowsOfMenuInjectable = getInjectable({
  id: "kube-object-menu-rows",
  injectionToken: dropDownMenuItemInjectionToken.for(kubeObjectMenuKind),
  instantiate:
    (di) =>
    ({ clusterId, object }) => {
      const getItems = di.inject(kubeObjectMenuItemsInjectable, { clusterId, itemFor: "list" });
      // The menu is open.
      const items = getItems(object, { withLaterOnes: false });

      // Stays a computed, so that a change of the object redraws the rows of a menu that is
      // already open.
      return computed(() => items.get().map(toRow));
    },
});
