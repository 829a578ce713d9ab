import { computed, observable } from "mobx";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { setSubscribableTimeoutInjectionToken } from "#core/subscribables/contracts.ts";
import { type SetTimer, setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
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
  registerFeature(di, internalProxyFeature, kubeKindsFeature);
  substitute(di, isDevelopmentInjectionToken, false);

  const getSetTimer =
    (hurry: number): SetTimer =>
    (callback, milliseconds) => {
      const timer = setTimeout(callback, milliseconds / hurry);

      return () => clearTimeout(timer);
    };

  substitute(di, setControlledTimeoutInjectionToken, getSetTimer(100));
  // What nobody reads for so long is given up, which must not happen to what is on its way.
  substitute(di, setSubscribableTimeoutInjectionToken, getSetTimer(1));

  substitute(di, fetchFromClusterInjectionToken, (path, init) => fetch(address + path, init));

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
