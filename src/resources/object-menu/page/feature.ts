/*
 * Splits the menus of objects into features that can be taken separately. The base feature
 * registers the shared parts, and Edit, Delete, Show details and the palette entries each have a
 * feature that registers a single module and depends on the base. Leaving one of these out removes
 * its action without touching the menus.
 */
import { commandPaletteFeature } from "#catalog/command-palette/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { confirmedActionsFeature } from "#resources/confirmed-actions/page/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubeResourceNavigationFeature } from "#resources/tabs/navigation/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import * as deleteItem from "./delete-item.tsx";
import * as editItem from "./edit-item.ts";
import * as items from "./items.tsx";
import * as leaveDetails from "./leave-details.ts";
import * as menus from "./menus.tsx";
import * as paletteEntries from "./palette-entries.ts";
import * as showDetailsItem from "./show-details-item.ts";

/** The menus of objects, to which others add what can be done. */
export const kubeObjectMenuFeature = getFeature({
  id: "kube-object-menu",
  // The modules with the Edit, Delete and Show details items are left out here, as they would
  // otherwise come with the menus for everyone.
  register: (di) => registerInjectablesFromModules(di, [items, leaveDetails, menus]),
  dependencies: [
    kubeObjectDetailsPanelFeature,
    confirmedActionsFeature,
    dropDownMenuFeature,
    errorBoundaryFeature,
    kubeObjectStoreFeature,
  ],
});

/**
 * Depends on the resource navigation because its item opens the editor through it.
 */
export const kubeObjectEditMenuItemFeature = getFeature({
  id: "kube-object-edit-menu-item",
  register: (di) => registerInjectablesFromModules(di, [editItem]),
  dependencies: [
    kubeObjectDetailsPanelFeature,
    kubeObjectMenuFeature,
    kubeResourceNavigationFeature,
  ],
});

/**
 * Names the internal proxy, through which the delete request is sent. The confirmation is not
 * listed, as it already comes with kubeObjectMenuFeature.
 */
export const kubeObjectDeleteMenuItemFeature = getFeature({
  id: "kube-object-delete-menu-item",
  register: (di) => registerInjectablesFromModules(di, [deleteItem]),
  dependencies: [internalProxyFeature, kubeObjectDetailsPanelFeature, kubeObjectMenuFeature],
});

/**
 * Needs no more than the details panel and the menus.
 */
export const kubeObjectShowDetailsMenuItemFeature = getFeature({
  id: "kube-object-show-details-menu-item",
  register: (di) => registerInjectablesFromModules(di, [showDetailsItem]),
  dependencies: [kubeObjectDetailsPanelFeature, kubeObjectMenuFeature],
});

/** Offers in the command palette what can be done with the object that the user is at. */
export const objectActionsInPaletteFeature = getFeature({
  id: "object-actions-in-command-palette",
  // Registers the entries only; the palette they appear in and the menus they draw on come from
  // the dependencies.
  register: (di) => registerInjectablesFromModules(di, [paletteEntries]),
  dependencies: [commandPaletteFeature, kubeObjectMenuFeature, kubernetesResourcesFeature],
});
