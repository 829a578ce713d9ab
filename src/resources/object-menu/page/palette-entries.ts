/*
 * Offers the menu actions of the current object as entries of the command palette. When entries
 * are asked for, the object is found first, by its link, and a computed is returned that stays
 * with it. That computed reads the object from the store, takes the same items as the list menu,
 * flattens sub menus and leaves out what is disabled.
 */
import { computed } from "mobx";
import {
  type PaletteEntry,
  paletteSourceInjectionToken,
} from "#catalog/command-palette/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isEnabled } from "#core/utilities/contributions/contributions.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { selfLinkOfKubeObjectInDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import { findSelfLinkOfRow } from "#resources/lists/page/self-link-of-row.ts";
import { selectedClusterTabInjectionToken } from "#resources/tabs/contracts.ts";
import { kubeObjectMenuItemsInjectable } from "./items.tsx";

/** What the menu offers of the object that the user is at: in a list, or else in the details beside it. */
export const objectActionsInPaletteInjectable = getInjectable({
  id: "object-actions-in-command-palette",
  injectionToken: paletteSourceInjectionToken,
  instantiate: (di) => {
    const tabInFront = asReactive(di.inject(selectedClusterTabInjectionToken));

    return {
      orderNumber: 10,
      // The link is settled here, outside the computed returned below, so the entries keep to one
      // object while they are shown. A row in the list wins over the details panel, which is asked
      // only if no row is found.
      getEntries: () => {
        // The first get gives the injected value once it has arrived, the second the tab that it
        // holds. Either may be empty.
        const tab = tabInFront.get()?.get();
        const selfLink =
          tab &&
          (findSelfLinkOfRow() ??
            di.inject(selfLinkOfKubeObjectInDetailsPanelInjectionToken, tab.tabId).get()?.selfLink);

        // Covers both no tab and no object. The caller still gets a computed, so it needs no
        // special case, and below this point the tab is certain to exist.
        if (!selfLink) {
          return computed(() => []);
        }

        const { clusterId } = tab;
        const apiManager = asReactive(di.inject(apiManagerInjectionToken, { clusterId }));
        const clusterName = di.inject(clusterDisplayNameInjectionToken, clusterId);
        const getItems = di.inject(kubeObjectMenuItemsInjectable, { clusterId, itemFor: "list" });

        return computed((): readonly PaletteEntry[] => {
          // Unlike the menus, there is no object at hand to fall back on, so there are no entries
          // until the store has it, and none once it is gone from there.
          const object = apiManager.get()?.getStore(selfLink)?.getByPath(selfLink);

          // An item with children is replaced by them, since a palette has no sub menus. The
          // parent's label goes in front to tell them apart: "Logs" with the children "web" and
          // "proxy" becomes "Logs: web" and "Logs: proxy".
          return object
            ? getItems(object)
                .get()
                .flatMap(({ item, children }) =>
                  children.length > 0
                    ? children.map((child) => ({
                        ...child,
                        labelText: `${item.labelText}: ${child.labelText}`,
                      }))
                    : item,
                )
                .filter(isEnabled)
                .map(({ id, labelText, onClick }) => ({
                  id: `object-action:${id}`,
                  title: labelText,
                  detail: `${object.getName()} · ${clusterName.get()}`,
                  run: () => onClick?.(),
                }))
            : [];
        });
      },
    };
  },
});
