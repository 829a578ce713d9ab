import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { historyFeature } from "#workspace/history/page/feature.ts";
import * as clusterPages from "./cluster-pages.ts";

/** Leads back also through the pages of clusters that the user has looked at. */
export const kubeObjectTabDetailsHistoryFeature = getFeature({
  id: "kube-object-tab-details-history",
  register: (di) => registerInjectablesFromModules(di, [clusterPages]),
  dependencies: [historyFeature, kubernetesResourcesFeature],
});
