import { computed, observable } from "mobx";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import { createNodeFetchHeadersInjectionToken } from "#core/fetch/contracts.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import {
  logErrorInjectionToken,
  loggerInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
  apiKubePostInjectionToken,
  createKubeApiForClusterInjectionToken,
  kubeJsonApiInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import {
  allNamespacesInjectionToken,
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
} from "#kube/namespaces/contracts.ts";
import { substitute } from "../overrides.ts";

/**
 * A window, as far as it reads the cluster that answers at an address. All clusters in it are that one. Its
 * waiting takes a hundredth of the time.
 */
export const createWindowOnCluster = (address: string) => {
  const di = createContainer("window");
  registerMobX(di);
  registerFeature(di, loggerFeature, timersFeature, fetchFeature, kubeKindsFeature);

  substitute(di, setControlledTimeoutInjectionToken, (callback, milliseconds) => {
    const timer = setTimeout(callback, milliseconds / 100);

    return () => clearTimeout(timer);
  });

  const api = new KubeJsonApi(
    {
      fetch: withTryForResult(async (url: string, init?: RequestInit) => {
        const response = await fetch(url, init);
        const { ok, status, statusText, headers } = response;

        return { ok, status, statusText, headers, text: withTryForResult(() => response.text()) };
      }),
      legacyFetch: fetch,
      createNodeFetchHeaders: di.inject(createNodeFetchHeadersInjectionToken),
      logger: di.inject(loggerInjectionToken),
    },
    { serverAddress: address },
  );

  substitute(di, kubeJsonApiInjectionToken, api);
  substitute(di, apiKubeGetInjectionToken, api.getV2.bind(api) as never);
  substitute(di, apiKubePostInjectionToken, api.postV2.bind(api) as never);
  substitute(di, apiKubePatchInjectionToken, api.patchV2.bind(api) as never);
  substitute(
    di,
    createKubeApiForClusterInjectionToken,
    (_clusterId, objectConstructor, ApiClass = KubeApi, options = {}) =>
      new ApiClass(
        {
          logError: di.inject(logErrorInjectionToken),
          logInfo: di.inject(logInfoInjectionToken),
          logWarn: di.inject(logWarningInjectionToken),
          setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
          maybeKubeApi: api,
        },
        { objectConstructor, ...options },
      ),
  );

  const isReady = observable.box(true);
  const namespaces = observable.box<readonly string[]>(["default"], { deep: false });
  const isWholeCluster = observable.box(false);

  substitute(
    di,
    clusterIsReadyInjectionToken,
    computed(() => isReady.get()),
  );
  substitute(
    di,
    namespacesToFetchInjectionToken,
    Promise.resolve(computed(() => namespaces.get())),
  );
  substitute(di, isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken, () =>
    isWholeCluster.get(),
  );

  substitute(
    di,
    allNamespacesInjectionToken,
    computed(() => namespaces.get()),
  );

  return {
    di,
    isReady,
    /** Those that the user looks at. */
    namespaces,
    /** Whether one request may take the place of one for each namespace. */
    isWholeCluster,
  };
};
