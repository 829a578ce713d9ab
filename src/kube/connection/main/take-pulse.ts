import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { acceptedDiscovery } from "#kube/discovery/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";

/** In milliseconds. Who says nothing for so long is not there, as far as users are concerned. */
export const longestSilence = 6_000;

/** Finds out whether a cluster still answers, and serves the same as the last time. That costs it next to nothing. */
export const takePulseInjectable = getInjectable({
  id: "take-pulse-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    let known: string | undefined;

    return async (signal: AbortSignal): Promise<"same" | "changed" | "silent"> => {
      try {
        const answer = await fetchFromCluster("/apis", {
          signal: AbortSignal.any([signal, AbortSignal.timeout(longestSilence)]),
          headers: { accept: acceptedDiscovery, ...(known && { "if-none-match": known }) },
        });
        await answer.body?.cancel();

        // Who may not ask for all of it is told so each time.
        const isRefused = answer.status > 401 && answer.status < 500;

        if (answer.status === 304 || isRefused) {
          return "same";
        }

        const before = known;
        // Old servers have none.
        known = answer.headers.get("etag") ?? undefined;

        return answer.ok && (before === undefined || before === known) ? "same" : "changed";
      } catch {
        signal.throwIfAborted();

        return "silent";
      }
    };
  },
});
