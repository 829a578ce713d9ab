/*
 * Declares the features behind the items that can stand in a list's toolbar. Search and export
 * register injectables that all lists share, while the other three only bring in what they depend
 * on. The toolbar items themselves are made per table by the bunches of the neighbouring modules,
 * and a list registers those on its own.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { namespaceSelectorFeature } from "#resources/lists/namespaces/page/feature.ts";
import { itemObjectListFeature } from "#resources/lists/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { searchInputToolbarFeature } from "#ui/components/search-bar/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import * as exportButton from "./export-button.tsx";
import { searchShortcutInjectable } from "./search-shortcut.ts";

// What can stand in the toolbar of a list. Each list says for itself what does.

export const itemListSearchFeature = getFeature({
  id: "item-list-search",
  register: (di) => di.register(searchShortcutInjectable),
  dependencies: [
    itemObjectListFeature,
    keyboardMouseShortcutsFeature,
    persistedStateFeature,
    searchInputToolbarFeature,
  ],
});

export const itemListItemCountFeature = getFeature({
  id: "item-list-item-count",
  register: () => {},
  dependencies: [itemObjectListFeature],
});

export const itemListExportFeature = getFeature({
  id: "item-list-export",
  // The whole module is passed, so an injectable that the export button needs has to be exported
  // from there.
  register: (di) => registerInjectablesFromModules(di, [exportButton]),
  dependencies: [itemObjectListFeature, toolbarFeature],
});

export const namespaceFilteringFeature = getFeature({
  id: "namespace-filtering",
  register: () => {},
  dependencies: [itemObjectListFeature, namespaceSelectorFeature],
});

export const kubeSubscriptionErrorsFeature = getFeature({
  id: "kube-subscription-errors",
  register: () => {},
  dependencies: [itemObjectListFeature],
});
