/*
 * Finds an OpenCost service in a cluster and reads costs from it through the Kubernetes API's
 * service proxy. Detection turns the first fitting service into a path, which serves as the
 * handle. The caller gives that handle back with each fetch, so nothing about the service is
 * remembered here.
 */
import { type Result, result } from "#core/utilities/results/result.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { listServicesInjectionToken, type ServiceOfCluster } from "#metrics/services/contracts.ts";
import { type CostWindow, getCostProviderInjectableBunch } from "../contracts.ts";
import {
  type AllocationAnswer,
  getAllocationQuery,
  readAllocation,
  readTrend,
} from "../open-cost.ts";

/** Where each of them has its API. */
const apis = [
  { port: 9003, path: "" },
  { port: 9090, path: "/model" },
];

const selector = "app.kubernetes.io/name in (opencost,cost-analyzer)";

/**
 * Services are tried in the order they are listed, and within one service port 9003 goes before
 * 9090. A service "opencost" in "costs" with port 9090 alone gives
 * "costs/services/opencost:9090/proxy/model". Without a fitting port the result is undefined,
 * which detection reports as a success without a handle.
 */
const findApi = (services: readonly ServiceOfCluster[]): string | undefined =>
  services
    .flatMap(({ metadata: { name, namespace }, spec }) =>
      apis
        .filter(({ port }) => spec?.ports?.some((each) => each.port === port))
        .map(({ port, path }) => `${namespace}/services/${name}:${port}/proxy${path}`),
    )
    .at(0);

export const openCostProviderBunch = getCostProviderInjectableBunch({
  id: "open-cost",
  displayName: "OpenCost",
  orderNumber: 10,
  figures: { kind: "measured" },
  behaviour: {
    consumptions: [kubeFetchJsonInjectionToken, listServicesInjectionToken],
    instantiate: (di) => {
      const getFetchJson = di.inject(kubeFetchJsonInjectionToken);
      const getListServices = di.inject(listServicesInjectionToken);

      return (clusterId) => {
        const fetchJson = getFetchJson(clusterId);
        const listServices = getListServices(clusterId);

        // Both fetches use the same endpoint and differ in the query. The cast does not check the
        // answer's shape.
        const ask = async (api: string, window: CostWindow, isTrend: boolean) =>
          (await fetchJson(
            `/api/v1/namespaces/${api}/allocation?${getAllocationQuery(window, isTrend)}`,
          )) as Result<AllocationAnswer, Error>;

        return {
          detect: async () => result.map(await listServices(selector), findApi),
          fetchAllocation: async (api, window) =>
            result.map(await ask(api, window, false), (answer) => readAllocation(answer, window)),
          fetchTrend: async (api, window) =>
            result.map(await ask(api, window, true), (answer) => readTrend(answer, window)),
        };
      };
    },
  },
});
