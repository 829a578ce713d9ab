import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import {
  type ClusterConnectionStatus,
  clusterConnectionStatusInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { clusterConnectionUpdatesInjectionToken } from "./contracts.ts";

const toStatus = (code: number): ClusterConnectionStatus => {
  if (code >= 200 && code < 300) {
    return "access-granted";
  }

  if (code === 401 || code === 403) {
    return "access-denied";
  }

  return code >= 502 && code <= 504 ? "offline" : "error";
};

/** Failures of a cluster, and of what stands before it, have a message. */
const readReason = (status: number, text: string) => {
  const told = unwrapResultOrUndefined(json.parse(text));

  return isObject(told) && hasStringProperty(told, "message")
    ? told.message
    : `The cluster answered with ${status}`;
};

/** Finds out whether a cluster answers, and takes the user's credentials. */
export const checkStatusInjectable = getInjectable({
  id: "check-cluster-status",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const current = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const updates = di.inject(clusterConnectionUpdatesInjectionToken, clusterId);

    const tell = (message: string) => runInAction(() => updates.push({ level: "error", message }));

    return async (signal: AbortSignal): Promise<ClusterConnectionStatus> => {
      try {
        const response = await fetchFromCluster("/version", { signal });
        const status = toStatus(response.status);

        if (status !== "access-granted") {
          tell(readReason(response.status, await response.text()));
        }

        return status;
      } catch (error) {
        if (isAbortError(error)) {
          return current.get();
        }

        tell(formatUnknownError(error));

        return "offline";
      }
    };
  },
});
