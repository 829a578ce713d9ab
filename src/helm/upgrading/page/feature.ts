/*
 * Registers the parts of the upgrade tab: the remembered places of charts, the data of a tab, the
 * upgrade itself and the tab's component. The dependencies name the features that these rely on,
 * among them persisted state for the places, the dock for the tab's life and drafts, the editor
 * for the values and path inputs for a local chart. A module added to the folder has to be listed
 * here to be registered.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { helmReleasesFeature } from "#helm/releases/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { pathInputFeature } from "#ui/components/inputs/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { editorFeature } from "#workspace/editor-panels/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as chartLocations from "./chart-locations.ts";
import * as tabData from "./tab-data.ts";
import * as upgrade from "./upgrade.ts";
import * as upgradeTab from "./upgrade-tab.tsx";

/** Lets users upgrade releases, and change their values. */
export const upgradeChartFeature = getFeature({
  id: "upgrade-chart",
  register: (di) =>
    registerInjectablesFromModules(di, [chartLocations, tabData, upgrade, upgradeTab]),
  dependencies: [
    helmApiFeature,
    clusterScopedDockViewFeature,
    editorFeature,
    helmReleasesFeature,
    notificationsFeature,
    pathInputFeature,
    persistedStateFeature,
    toolbarFeature,
  ],
});
