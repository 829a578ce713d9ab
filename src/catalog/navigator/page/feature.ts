/*
 * Puts the navigator together as one feature: what its own modules export is registered, and the
 * features it builds on are declared as dependencies. The modules come in as whole namespaces, so
 * the list names modules and not single injectables. The dependencies stand for tokens that the
 * modules inject from elsewhere, such as the logger for item kinds that fail to load and the
 * timers for leaving entities that are gone. Importing a module here is not enough, as it takes
 * part only once it is in the list too.
 */
import { createPlaceholderFeature } from "#catalog/create-placeholder/feature.ts";
import { entityActionsFeature } from "#catalog/entities/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { navigatorItemsFeature } from "#ui/components/navigator-items/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { treeFeature } from "#ui/components/tree/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import * as activation from "./activation.ts";
import * as branches from "./branches.ts";
import * as creating from "./creating.ts";
import * as currentCluster from "./current-cluster.ts";
import * as drilling from "./drilling.ts";
import * as folderClicks from "./folder-clicks.ts";
import * as itemSources from "./item-sources.ts";
import * as keys from "./keys.ts";
import * as kinds from "./kinds.ts";
import * as opening from "./opening.ts";
import * as operations from "./operations.ts";
import * as placeOperations from "./place-operations.ts";
import * as places from "./places.ts";
import * as reaching from "./reaching.ts";
import * as root from "./root.ts";
import * as awaitedMenuItems from "./rows/awaited-menu-items.ts";
import * as entityRow from "./rows/entity-row.tsx";
import * as folderRow from "./rows/folder-row.tsx";
import * as nameInputs from "./rows/name-inputs.tsx";
import * as row from "./rows/row.tsx";
import * as rowParts from "./rows/row-parts.tsx";
import * as search from "./search.ts";
import * as state from "./state.ts";
import * as toolbar from "./toolbar.tsx";
import * as tree from "./tree.ts";
import * as view from "./view.tsx";

/** The tree on the left of the application window. */
export const navigatorFeature = getFeature({
  id: "navigator",
  // Registering creates nothing by itself: the injectables get their dependencies when they are
  // injected, so modules may use each other whatever their order here. Folder clicks use the tree,
  // for instance, though the tree comes near the end. A module that starts to inject from another
  // feature needs that feature among the dependencies below.
  register: (di) =>
    registerInjectablesFromModules(di, [
      activation,
      awaitedMenuItems,
      branches,
      creating,
      currentCluster,
      drilling,
      entityRow,
      folderClicks,
      itemSources,
      keys,
      kinds,
      opening,
      operations,
      placeOperations,
      places,
      reaching,
      root,
      folderRow,
      nameInputs,
      row,
      rowParts,
      search,
      state,
      toolbar,
      tree,
      view,
    ]),
  dependencies: [
    clusterStateFeature,
    createPlaceholderFeature,
    dropDownMenuFeature,
    entityActionsFeature,
    entityAggregatorRendererFeature,
    errorBoundaryFeature,
    keyboardMouseShortcutsFeature,
    loggerFeature,
    mainViewSplitScreenFeature,
    navigatorItemsFeature,
    persistedStateFeature,
    timersFeature,
    toolbarFeature,
    treeFeature,
  ],
});
