/*
 * Puts together what the tab for installing charts needs: the tab with the function that opens it,
 * the migration from older docks, and the data of a tab. The dependencies bring what these three
 * inject or draw, such as the helm requests, the docks, the editor and the runner of migrations.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { helmReleasesFeature } from "#helm/releases/page/feature.ts";
import { namespaceSelectorFeature } from "#resources/lists/namespaces/page/feature.ts";
import { migrationTechnicalitiesForDockTabClusterScopingFeature } from "#resources/older-docks/page/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { editorFeature } from "#workspace/editor-panels/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as installTab from "./install-tab.tsx";
import * as olderDocks from "./older-docks.ts";
import * as tabData from "./tab-data.ts";

/** Lets users install charts, with values of their own. */
export const installHelmChartTabFeature = getFeature({
  id: "install-helm-chart-tab-feature",
  // Injectables are found through the modules listed here, so a new file with injectables of this
  // tab has to be added to the list.
  register: (di) => registerInjectablesFromModules(di, [installTab, olderDocks, tabData]),
  dependencies: [
    helmApiFeature,
    clusterScopedDockViewFeature,
    editorFeature,
    helmReleasesFeature,
    inputFeature,
    migrationsFeature,
    migrationTechnicalitiesForDockTabClusterScopingFeature,
    namespaceSelectorFeature,
    notificationsFeature,
    toolbarFeature,
  ],
});
