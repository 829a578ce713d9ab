import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { fetchFromClusterInjectionToken } from "../contracts.ts";
import { isEndless } from "../endless-answers.ts";
import { withoutRedirects } from "../without-redirects.ts";
import {
  certificateOfKubeAuthProxiesInjectionToken,
  kubeAuthProxyServerInjectionToken,
} from "./contracts.ts";

export const dispatcherForClustersInjectable = make("dispatcher-for-clusters", async (di) => {
  const { cert } = await di.inject(certificateOfKubeAuthProxiesInjectionToken);
  const { Agent } = await import("undici");

  // A watch may have nothing to tell for a long time.
  return new Agent({ connect: { ca: cert }, bodyTimeout: 0 });
});

/** Main does not go through its own proxy. */
export const fetchFromClusterInjectable = getInjectable({
  id: "fetch-from-cluster",
  injectionToken: fetchFromClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  causesSideEffects: true,
  instantiate: (di, clusterId: string) => {
    const server = di.inject(kubeAuthProxyServerInjectionToken, clusterId);
    const neverAborted = new AbortController().signal;

    return withoutRedirects(async (path, init = {}) => {
      const isGlance = (init.method ?? "GET").toUpperCase() === "GET" && !isEndless(path);
      const { port, prefix } = unwrapResult(
        await server.getApiTarget(init.signal ?? neverAborted, { isGlance }),
      );
      const dispatcher = await di.inject(dispatcherForClustersInjectable);

      return fetch(`https://127.0.0.1:${port}${prefix}${path}`, {
        ...init,
        dispatcher,
      } as object);
    });
  },
});
