import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { historyFeature } from "#workspace/navigation/history/page/feature.ts";
import * as clusterPages from "./cluster-pages.ts";
import * as detailsPanels from "./details-panels.ts";

/** Leads back also through the pages of clusters that the user has looked at, and through the details beside them. */
export const kubeObjectTabDetailsHistoryFeature = getFeature({
  id: "kube-object-tab-details-history",
  register: (di) => registerInjectablesFromModules(di, [clusterPages, detailsPanels]),
  dependencies: [historyFeature, kubeObjectDetailsPanelFeature, kubernetesResourcesFeature],
});
