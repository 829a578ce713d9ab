import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as selections from "./selections.ts";

/** Lets the user choose in each tab which namespaces of a cluster it shows. */
export const selectingNamespacesFeature = getFeature({
  id: "selecting-namespaces",
  register: (di) => registerInjectablesFromModules(di, [selections]),
  dependencies: [clusterCommonFeature, kubeKindsFeature, persistedStateFeature],
});
