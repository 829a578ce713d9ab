/*
 * Binds the stores for images, their reports and the registries behind them to the dependency
 * injection container as one feature. Registering it hands the five modules over together, and the
 * features listed as dependencies supply the kinds, the proxy, the base stores and the registry
 * contracts that these modules build on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registryFeature } from "#dashboards/registries/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as chartData from "./chart-data.ts";
import * as localRegistry from "./local-registry.ts";
import * as reportStores from "./report-stores.ts";
import * as stores from "./stores.ts";
import * as vulnerabilitySummary from "./vulnerability-summary.ts";

/** The stores of what runs in a cluster, and of what is known to be wrong with it. */
export const securityStoresFeature = getFeature({
  id: "security-stores",
  register: (di) =>
    registerInjectablesFromModules(di, [
      chartData,
      localRegistry,
      reportStores,
      stores,
      vulnerabilitySummary,
    ]),
  dependencies: [kubeKindsFeature, internalProxyFeature, kubeObjectStoreFeature, registryFeature],
});
