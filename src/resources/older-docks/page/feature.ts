import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { clusterScopedDockViewFeature, dockViewFeature } from "#workspace/dock/page/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as steps from "./steps.ts";

/** Helps features to bring what they kept in the docks of older versions into those of clusters. */
export const migrationTechnicalitiesForDockTabClusterScopingFeature = getFeature({
  id: "migration-technicalities-for-dock-tab-cluster-scoping",
  register: (di) => registerInjectablesFromModules(di, [steps]),
  dependencies: [
    kubernetesResourcesFeature,
    mainViewFeature,
    dockViewFeature,
    clusterScopedDockViewFeature,
  ],
});
