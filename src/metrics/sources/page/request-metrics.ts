/*
 * Turns a request for several metrics of one thing into one channel request per metric, all sent
 * at once, and gathers the answers into a map by metric name. The requests for pods, workloads and
 * clusters all go through here.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { getStep, toSpecificRequest } from "#metrics/series/contracts.ts";
import { metricsQueryRangeChannel, requestMetricsInjectionToken } from "../contracts.ts";

export const requestMetricsInjectable = getInjectable({
  id: "request-metrics",
  injectionToken: requestMetricsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const request = di.inject(requestFromChannelInjectionToken);

    // Names are picked from allNames, so a name in queryNames that is not among them is ignored,
    // and the order stays that of allNames.
    return async (query, allNames, { range, step = getStep(range), queryNames = allNames }) => {
      const params = toSpecificRequest({ range, step });
      const answers = await Promise.all(
        allNames
          .filter((name) => queryNames.includes(name))
          .map(async (queryName) => ({
            queryName,
            answer: await request(metricsQueryRangeChannel, {
              clusterId,
              query: { ...query, queryName },
              params,
            }),
          })),
      );
      const known = answers.flatMap(({ queryName, answer }) =>
        answer.isOk ? [[queryName, answer.value] as const] : [],
      );
      const failure = answers.map(({ answer }) => answer).find(result.isError);

      // If two of seven metrics fail, the other five are returned without a word of the failures.
      // Only when nothing succeeded does the first failure come back, and no names at all give an
      // empty map.
      return known.length === 0 && failure ? failure : result.ok(Object.fromEntries(known));
    };
  },
});
