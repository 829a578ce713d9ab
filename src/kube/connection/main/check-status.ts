import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { readLimitedText } from "#kube/api/read-answer.ts";
import type { ClusterConnectionStatus } from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";

/** Whether the API server has not answered, but what stands before it, if anything. */
export const isOutOfReach = (code: number | undefined): boolean =>
  code === undefined || (code >= 502 && code <= 504);

const toStatus = (code: number): ClusterConnectionStatus => {
  if (code >= 200 && code < 300) {
    return "access-granted";
  }

  if (code === 401 || code === 403) {
    return "access-denied";
  }

  return isOutOfReach(code) ? "offline" : "error";
};

/** Neither a page nor a structure. */
const plainLine = /^[^<{\n]{1,300}$/;

/** Failures of a cluster, and of what stands before it, have a message, or are one. */
const readReason = (status: number, text: string) => {
  const told = unwrapResultOrUndefined(json.parse(text));

  if (isObject(told) && hasStringProperty(told, "message")) {
    return told.message;
  }

  return plainLine.test(text) ? text : `The cluster answered with ${status}`;
};

export type StatusCheck = {
  readonly status: ClusterConnectionStatus;
  /** Why the user has no access. */
  readonly reason?: string;
};

/** In milliseconds. What was asked on a line that has broken since may never be answered. */
const longestWait = 15_000;

/** Finds out whether a cluster answers, and takes the user's credentials. Rejects only when aborted. */
export const checkStatusInjectable = getInjectable({
  id: "check-cluster-status",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);

    const delay = di.inject(delayInjectionToken);

    const ask = async (signal: AbortSignal): Promise<StatusCheck> => {
      try {
        const response = await fetchFromCluster("/version", { signal });
        const status = toStatus(response.status);
        // To the end, for else the connection ends with it, and the next request needs a new one.
        const text = await readLimitedText(response);

        return status === "access-granted"
          ? { status }
          : { status, reason: readReason(response.status, text) };
      } catch (error) {
        signal.throwIfAborted();

        return { status: "offline", reason: formatUnknownError(error) };
      }
    };

    /** None of them is given up before there is an answer: the user may be logging in. */
    const askAgainAndAgain = async (signal: AbortSignal): Promise<StatusCheck> => {
      signal.throwIfAborted();

      return Promise.race([
        ask(signal),
        delay(longestWait, signal).then(() => askAgainAndAgain(signal)),
      ]);
    };

    return async (signal: AbortSignal): Promise<StatusCheck> => {
      const answered = new AbortController();

      try {
        return await askAgainAndAgain(AbortSignal.any([signal, answered.signal]));
      } finally {
        answered.abort();
      }
    };
  },
});
