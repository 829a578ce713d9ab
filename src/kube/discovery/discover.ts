/*
 * Remembers what each cluster serves and finds single resources in it. The first injectable keeps
 * the promise of the latest read for its cluster, and the second searches that shared answer,
 * asking for a fresh one when nothing matches.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { apiKubeGetInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  type ApiResource,
  discoverApiResourcesInjectionToken,
  lookupApiResourceInjectionToken,
} from "./contracts.ts";
import { readApiResources } from "./read-api-resources.ts";

export const discoverApiResourcesInjectable = getInjectable({
  id: "discover-api-resources",
  injectionToken: discoverApiResourcesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);
    // The promise is kept, not its value, so callers that come while a read is under way share it.
    let known: Promise<Result<readonly ApiResource[]>> | undefined;

    const read = async () => {
      const answer = await readApiResources((path, accept) =>
        get({ path, init: accept ? { headers: { accept } } : {} }),
      );

      // Those who wait get the failure, but it is not remembered: the next call reads again.
      if (!answer.isOk) {
        known = undefined;
      }

      return answer;
    };

    return ({ isFresh = false } = {}) => {
      if (!known || isFresh) {
        known = read();
      }

      return known;
    };
  },
});

export const lookupApiResourceInjectable = getInjectable({
  id: "lookup-api-resource",
  injectionToken: lookupApiResourceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const discover = di.inject(discoverApiResourcesInjectionToken, clusterId);

    return async ({ kind, apiGroup, version }) => {
      // What is not known yet may have been defined since.
      for (const isFresh of [false, true]) {
        const resources = await discover({ isFresh });

        if (!resources.isOk) {
          return resources;
        }

        // Without a `version` the first match wins, so the order of the list decides.
        const found = resources.value.find(
          (resource) =>
            resource.kind === kind &&
            resource.group === apiGroup &&
            (!version || resource.version === version),
        );

        if (found) {
          return result.ok(found);
        }
      }

      // Success without a value: the cluster answered, but does not serve the kind.
      return result.ok();
    };
  },
});
