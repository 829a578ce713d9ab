/*
 * Lets callers hold the stores of a cluster, and lets go of each store some time after a caller
 * has stopped needing it. The subscribing function follows a list of stores, which may be
 * reactive, and takes or gives up holds as the list changes. The holds on one store all go through
 * one keeper, shared by every caller. The keepers are handed a map of failures, and both error
 * injectables derive their texts from that same map.
 */
import { uniq } from "es-toolkit";
import { computed, observable, reaction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { releaseMemoryOfPagesInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type MaybeReactive, maybeGet } from "#core/utilities/reactive/reactive.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
  reestablishWatchesSignalInjectionToken,
} from "#kube/clusters/contracts.ts";
import { namespacesToFetchInjectionToken } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";
import {
  errorsOfStoreInjectionToken,
  kubeObjectStoreLifecycle,
  type StoreParameter,
  type SubscribeOptions,
  subscribeStoresInjectionToken,
  subscriptionErrorsInjectionToken,
} from "./contracts.ts";
import { keepStore } from "./keep-store.ts";
import { namespaceWatchesInjectable } from "./namespace-watches.ts";
import { getServedName } from "./store-dependencies.ts";

/** In milliseconds, for which a store that nobody needs any more is still kept current. */
const gracePeriod = 10_000;

/**
 * With deep off, the map tells its observers when an entry is set or removed, but not when an
 * array inside it is changed in place. The errors of a store therefore have to be replaced as a
 * whole.
 */
export const subscriptionFailuresInjectable = getInjectable({
  id: "subscription-errors-state",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _clusterId: string) =>
    observable.map<BaseKubeObjectStore, readonly string[]>([], { deep: false }),
});

export const subscriptionErrorsInjectable = getInjectable({
  id: "subscription-errors",
  injectionToken: subscriptionErrorsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const failures = di.inject(subscriptionFailuresInjectable, clusterId);

    // Several stores may fail with the same text, which is then listed once.
    return computed(() => [...new Set([...failures.values()].flat())]);
  },
});

export const errorsOfStoreInjectable = getInjectable({
  id: "errors-of-store",
  injectionToken: errorsOfStoreInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const failures = di.inject(subscriptionFailuresInjectable, clusterId);

    // Goes down through the stores that a store is made of, its own errors first. The recursion
    // ends only because no store is, directly or further down, made of itself.
    const getErrors = (store: BaseKubeObjectStore): readonly string[] =>
      uniq([...(failures.get(store) ?? []), ...store.madeOf.flatMap(getErrors)]);

    return getErrors;
  },
});

/** The signals for when the stores of a cluster can be loaded, and when they are to be loaded anew. */
export const storeKeepingInjectable = getInjectable({
  id: "store-keeping",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);

    return {
      clusterId,
      // Looks the name up at each call instead of once, so a later change of the set shows in the
      // answer.
      isServed: (api: KubeApi) => knownResources.has(getServedName(api)),
      clusterIsReady: di.inject(clusterIsReadyInjectionToken, clusterId),
      isDisconnected: computed(() => status.get() === "disconnected"),
      reestablishSignal: di.inject(reestablishWatchesSignalInjectionToken),
      namespaceWatches: di.inject(namespaceWatchesInjectable),
      delay: di.inject(delayInjectionToken),
      releaseMemory: () => di.inject(releaseMemoryOfPagesInjectionToken)(),
      logInfo: di.inject(logInfoInjectionToken),
    };
  },
});

export const subscribeStoresInjectable = getInjectable({
  id: "subscribe-stores",
  injectionToken: subscribeStoresInjectionToken,
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }: StoreParameter) => {
    const dependencies = {
      ...di.inject(storeKeepingInjectable, clusterId),
      namespacesToFetch: await di.inject(namespacesToFetchInjectionToken, clusterId),
      failures: di.inject(subscriptionFailuresInjectable, clusterId),
    };
    // One keeper for each store, whoever subscribes. The keys are weak, so this map alone doesn't
    // keep a store in memory.
    const keepers = new WeakMap<BaseKubeObjectStore, ReturnType<typeof keepStore>>();

    const subscribe = (store: BaseKubeObjectStore, options: SubscribeOptions): Disposer => {
      const keep = getOrInsertWith(keepers, store, () => keepStore(store, dependencies));
      const release = keep(options);

      // To be called once for each hold: another call would take a further hold and start another
      // grace period.
      return () => {
        // Who leafs through lists comes back soon, and would have to wait for all of it again.
        const { namespaces } = options;
        // The later hold is taken before the first is released, so the store isn't without one in
        // between. Of the options only the namespaces are carried over.
        const releaseLater = keep(namespaces ? { namespaces } : {});
        release();
        const stay = dependencies.namespaceWatches.addLeftList(releaseLater);
        void dependencies.delay(gracePeriod).then(() => {
          stay();
          releaseLater();
        });
      };
    };

    return (
      stores: MaybeReactive<readonly BaseKubeObjectStore[]>,
      options: SubscribeOptions = {},
    ) => {
      // Belongs to a single call, so two callers with the same store hold it independently of each
      // other.
      const held = new Map<BaseKubeObjectStore, Disposer>();

      // Brings what is held in line with what is wanted. With A and B held and B and C wanted, A
      // is released, B is left as it is, and C is subscribed to.
      const hold = (wanted: ReadonlySet<BaseKubeObjectStore>) => {
        for (const [store, release] of held) {
          if (!wanted.has(store)) {
            held.delete(store);
            release();
          }
        }

        for (const store of wanted) {
          getOrInsertWith(held, store, () => subscribe(store, options));
        }
      };

      // Each run makes a new set, which never equals the one before, so the comparing is left to
      // hold. Firing immediately means that the first stores are held before the caller gets the
      // disposer.
      const stopFollowing = reaction(() => new Set(maybeGet(stores)), hold, {
        fireImmediately: true,
      });

      // Following stops first, as a later change of the list would otherwise take new holds that
      // nobody releases. The empty set then gives up everything that is held, each store with its
      // grace period.
      return () => {
        stopFollowing();
        hold(new Set());
      };
    };
  },
});
