/*
 * Offers two actions on a pod, eviction and reading its log. For each, the outer function injects
 * what it needs for a cluster id and returns the function that does the work, which reports failed
 * requests as results.
 */
import { type Result, result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { getDeleteOptions } from "#kube/api/preconditions.ts";
import { createApiLink, lookupApiResourceInjectionToken } from "#kube/discovery/contracts.ts";
import { apiKubePostInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { declareAction, expectFound } from "../declare-action.ts";
import { podApiInjectionToken } from "./pod.ts";
import type { LogQuery } from "./pod-verbs.ts";

/** Ends a pod as far as disruption budgets let it. */
export const evictionOfPod = declareAction("evict-pod", (di, clusterId) => {
  const lookupApiResource = di.inject(lookupApiResourceInjectionToken, clusterId);
  const post = di.inject(apiKubePostInjectionToken, clusterId);

  return async (
    { name, namespace, uid }: ResourceDescriptor,
    signal?: AbortSignal,
  ): Promise<Result<undefined>> => {
    // The lookup comes first because both the path and the apiVersion of the body depend on the
    // version it finds.
    const eviction = expectFound("The cluster knows no evictions")(
      await lookupApiResource({ kind: "Eviction", apiGroup: "policy" }),
    );

    // A failed lookup ends here, before anything is posted.
    if (!eviction.isOk) {
      return eviction;
    }

    // With a uid, the delete options tie the eviction to that very pod, not to a later one of the
    // same name. Without one, the field is left out.
    const evicted = await post({
      path: createApiLink(eviction.value, { name, namespace }),
      data: {
        kind: "Eviction",
        apiVersion: `policy/${eviction.value.version}`,
        metadata: { name, namespace },
        ...(uid && { deleteOptions: getDeleteOptions(uid) }),
      },
      init: { signal: signal ?? null },
    });

    // Success drops the answer's body; an error stays as it is.
    return result.map(evicted, () => undefined);
  };
});

export const evictPodInjectionToken = evictionOfPod.injectionToken;

type LogRequest = {
  readonly target: ResourceDescriptor;
  readonly query?: LogQuery;
  readonly signal?: AbortSignal;
};

export const requestOfPodLogs = declareAction("request-pod-logs", (di, clusterId) => {
  const api = di.inject(podApiInjectionToken, clusterId);

  return ({ target, query = {}, signal }: LogRequest): Promise<Result<string>> =>
    api.requestLog(target, query, { signal: signal ?? null });
});

export const requestPodLogsInjectionToken = requestOfPodLogs.injectionToken;
