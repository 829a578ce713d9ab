/*
 * Registers the provider that estimates costs from Prometheus usage and list prices, and connects
 * it to the cluster's nodes, metrics and stored prices. The estimating itself is done by
 * `getEstimatedCostProvider`, which gets everything it needs as functions or values for one
 * cluster.
 */
import { nodeApiInjectionToken } from "#kube/kinds/node/node.ts";
import {
  prometheusIsConfiguredInjectionToken,
  queryPrometheusRangeInjectionToken,
} from "#metrics/resource-metrics/contracts.ts";
import { getCostProviderInjectableBunch } from "../contracts.ts";
import { estimatedCostProviderId, getEstimatedCostProvider } from "../estimated-provider.ts";
import { fetchedPricesBunch, rateOverridesBunch } from "./rates.ts";

export const estimatedCostProviderBunch = getCostProviderInjectableBunch({
  id: estimatedCostProviderId,
  displayName: "Ostrel",
  orderNumber: 100,
  figures: {
    kind: "estimated",
    qualifier: "at list prices",
    explanation:
      "Each namespace is billed for what it requested or used, whichever was more. Storage, network and discounts are not in it.",
  },
  behaviour: {
    consumptions: [
      nodeApiInjectionToken,
      prometheusIsConfiguredInjectionToken,
      queryPrometheusRangeInjectionToken,
    ],
    instantiate: (di) => {
      // Injected without a cluster id, these are functions that are given the id later, so one set
      // of them serves every cluster.
      const getNodeApi = di.inject(nodeApiInjectionToken);
      const getIsConfigured = di.inject(prometheusIsConfiguredInjectionToken);
      const getQueryRange = di.inject(queryPrometheusRangeInjectionToken);
      const getFetchedPrices = di.inject(fetchedPricesBunch.persistable);
      const getRateOverrides = di.inject(rateOverridesBunch.persistable);

      return (clusterId) =>
        getEstimatedCostProvider({
          clusterId,
          queryPrometheusRange: getQueryRange(),
          prometheusIsConfigured: getIsConfigured()(clusterId),
          // A function and not a list, so the nodes are asked for when the estimate needs them.
          listNodes: () => getNodeApi(clusterId).listV2(),
          // Imported on demand, which keeps the catalogues from being loaded before an estimate
          // asks for them.
          getPriceCatalogues: async () => (await import("./price-catalogues.ts")).priceCatalogues,
          getFetchedPrices: () => getFetchedPrices(clusterId),
          getRateOverrides: () => getRateOverrides(clusterId),
          now: Date.now,
        });
    },
  },
});
