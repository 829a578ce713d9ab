import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registryFeature } from "#dashboards/registries/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as reportStores from "./report-stores.ts";
import * as stores from "./stores.ts";

/** What runs in a cluster, and what is known to be wrong with it. */
export const securityStoresFeature = getFeature({
  id: "security-stores",
  register: (di) => registerInjectablesFromModules(di, [reportStores, stores]),
  dependencies: [kubeObjectStoreFeature, registryFeature],
});
