import { getFeature } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { listServicesInjectable } from "./list-services.ts";

/** Finds services in clusters, also for users who see some namespaces only. */
export const findingServicesFeature = getFeature({
  id: "finding-services",
  register: (di) => di.register(listServicesInjectable),
  dependencies: [clusterCommonFeature, internalProxyFeature],
});
