import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { getStep, type MetricsMap } from "#metrics/series/contracts.ts";
import { type MetricsQuery, metricsQueryRangeChannel, type RequestedRange } from "../contracts.ts";

export type RequestMetrics = (
  clusterId: string,
  query: Omit<MetricsQuery, "queryName">,
  queryNames: readonly string[],
  range: RequestedRange,
) => Promise<Result<MetricsMap>>;

/** Asks for several metrics of the same thing. Those that the cluster's source does not know are left out. */
export const requestMetricsInjectable = getInjectable({
  id: "request-metrics",
  instantiate: (di): RequestMetrics => {
    const request = di.inject(requestFromChannelInjectionToken);

    return async (clusterId, query, queryNames, { range, step = getStep(range) }) => {
      const answers = await Promise.all(
        queryNames.map(async (queryName) => ({
          queryName,
          answer: await request(metricsQueryRangeChannel, {
            clusterId,
            query: { ...query, queryName },
            params: { range, step },
          }),
        })),
      );
      const known = answers.flatMap(({ queryName, answer }) =>
        answer.isOk ? [[queryName, answer.value] as const] : [],
      );
      const failure = answers.map(({ answer }) => answer).find(result.isError);

      return known.length === 0 && failure ? failure : result.ok(Object.fromEntries(known));
    };
  },
});
