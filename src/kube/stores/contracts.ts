import type { IComputedValue } from "mobx";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import type { DisposerCollection } from "#core/utilities/events/disposer.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Disposer, MaybePromise } from "#core/utilities/values/types.ts";
import type { ApiManagerImpl } from "./api-manager.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";

/** All tabs of a cluster share its stores, whichever of them asks first. */
export type StoreParameter = { readonly clusterId: string; readonly tabId?: string };

/** One instance for each cluster, whatever else the parameter holds. */
export const kubeObjectStoreLifecycle =
  getKeyedSingletonLifecycleForObject<StoreParameter>()("clusterId")();

/** Every store of a cluster. */
export const kubeObjectStoreInjectionToken = getInjectionToken<
  MaybePromise<BaseKubeObjectStore>,
  StoreParameter
>({ id: "kube-object-store" });

/** The `eventsCleanup` of stores that extensions make themselves. It is called when the application closes. */
export const eventsUpdaterCleanupInjectionToken =
  getServiceInjectionToken<DisposerCollection>("events-updater-cleanup");

export type SubscribeOptions = {
  /** Unless given, those that the user looks at. */
  readonly namespaces?: Reactive<readonly string[]>;
  readonly onLoadFailure?: (error: unknown) => void;
  readonly onLoadSuccess?: () => void;
};

/**
 * Keeps stores loaded and current until the returned function is called. Everybody who subscribes to a
 * store shares its load and its watch:
 *
 *     const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });
 *     const unsubscribe = subscribeStores([podStore, deploymentStore]);
 */
export const subscribeStoresInjectionToken = getInjectionToken<
  Promise<
    (
      stores: readonly BaseKubeObjectStore[] | Reactive<readonly BaseKubeObjectStore[]>,
      options?: SubscribeOptions,
    ) => Disposer
  >,
  StoreParameter
>({ id: "subscribe-stores" });

/** The latest failures in loading and watching a cluster's stores. */
export const subscriptionErrorsInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<readonly string[]>
>({ id: "subscription-errors", cardinality: "one" })();

/** The latest failures in loading and watching a single store of a cluster, or those it is made of. Read reactively. */
export const errorsOfStoreInjectionToken = getInjectionToken2<
  (clusterId: string) => (store: BaseKubeObjectStore) => readonly string[]
>({ id: "errors-of-store", cardinality: "one" })();

/** Clusters that are in use, for those who know. Then the API managers of all others keep what they know. */
export const clustersInUseInjectionToken = getInjectionToken2<() => Reactive<readonly string[]>>({
  id: "clusters-in-use",
  cardinality: "zero-or-many",
})();

/** Tells which API of a cluster serves a path, and which store holds its objects. */
export const apiManagerInjectionToken = getInjectionToken<Promise<ApiManagerImpl>, StoreParameter>({
  id: "api-manager",
});
