import { type Result, result } from "#core/utilities/results/result.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { type CostWindow, getCostProviderInjectableBunch } from "../contracts.ts";
import {
  type AllocationAnswer,
  getAllocationQuery,
  readAllocation,
  readTrend,
} from "../open-cost.ts";

type Services = {
  readonly items: readonly {
    readonly metadata: { readonly name: string; readonly namespace: string };
    readonly spec: { readonly ports: readonly { readonly port: number }[] };
  }[];
};

/** Where each of them has its API. */
const apis = [
  { port: 9003, path: "" },
  { port: 9090, path: "/model" },
];

const selector = "app.kubernetes.io/name in (opencost,cost-analyzer)";

const findApi = ({ items }: Services): string | undefined =>
  items
    .flatMap(({ metadata: { name, namespace }, spec }) =>
      apis
        .filter(({ port }) => spec.ports.some((each) => each.port === port))
        .map(({ port, path }) => `${namespace}/services/${name}:${port}/proxy${path}`),
    )
    .at(0);

export const openCostProviderBunch = getCostProviderInjectableBunch({
  id: "open-cost",
  displayName: "OpenCost",
  orderNumber: 10,
  figures: { kind: "measured" },
  behaviour: {
    consumptions: [kubeFetchJsonInjectionToken],
    instantiate: (di) => {
      const getFetchJson = di.inject(kubeFetchJsonInjectionToken);

      return (clusterId) => {
        const fetchJson = getFetchJson(clusterId);

        const ask = async (api: string, window: CostWindow, isTrend: boolean) =>
          (await fetchJson(
            `/api/v1/namespaces/${api}/allocation?${getAllocationQuery(window, isTrend)}`,
          )) as Result<AllocationAnswer, Error>;

        return {
          detect: async () =>
            result.map(
              (await fetchJson(
                `/api/v1/services?${new URLSearchParams({ labelSelector: selector })}`,
              )) as Result<Services, Error>,
              findApi,
            ),
          fetchAllocation: async (api, window) =>
            result.map(await ask(api, window, false), (answer) => readAllocation(answer, window)),
          fetchTrend: async (api, window) =>
            result.map(await ask(api, window, true), (answer) => readTrend(answer, window)),
        };
      };
    },
  },
});
