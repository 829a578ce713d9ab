/*
 * Answers which clusters there are and which are connected, each both as a computed value and as a
 * snapshot. The snapshots await the computed value and read it once, so both follow the same rule.
 * The computed ones first wait for cluster records, so an early caller gets no answer too soon.
 * Only the check for a known cluster looks at the records at once and fails if there is none.
 */
import { computed, type IComputedValue, when } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  clusterRecordInjectionToken,
  clusterRecordsInjectionToken,
  isClusterConnectedInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import {
  allClustersInjectionToken,
  allClustersReactiveInjectionToken,
  clusterIsConnectedInjectionToken,
  clusterIsConnectedReactiveInjectionToken,
  connectedClustersInjectionToken,
  connectedClustersReactiveInjectionToken,
  expectKnownClusterInjectionToken,
  nonConnectedClustersInjectionToken,
  nonConnectedClustersReactiveInjectionToken,
  unknownClusterErrorName,
} from "../contracts.ts";

type Ids = readonly string[];

/** The ids of some clusters: as a list that changes, and as it is at a moment. */
const getLists = (
  nowInjectionToken: InjectionToken2<() => Promise<Ids>>,
  reactiveInjectionToken: InjectionToken2<() => Promise<IComputedValue<Ids>>>,
  isIncluded: (di: Di, clusterId: string) => boolean,
) =>
  getInjectableBunch({
    reactive: getInjectable({
      id: reactiveInjectionToken.id,
      injectionToken: reactiveInjectionToken,
      instantiate: async (di) => {
        const clusters = di.inject(clusterRecordsInjectionToken);
        // Without any cluster this stays pending, with no time limit. It guards only the first
        // answer: later the list may well become empty.
        await when(() => clusters.get().length > 0);

        // `isIncluded` runs inside the computed, so what it observes is tracked too. With records
        // a, b, c and only b connected, the lists are a, b, c for all, b for connected and a, c
        // for the others; when c connects, it changes lists without any change of the records.
        return computed(
          (): Ids =>
            clusters
              .get()
              .map(({ id }) => id)
              .filter((id) => isIncluded(di, id)),
        );
      },
    }),

    now: getInjectable({
      id: nowInjectionToken.id,
      injectionToken: nowInjectionToken,
      lifecycle: lifecycleEnum.transient,
      // Transient, because the result is fixed once read: a kept instance would go on giving the
      // ids of its first moment.
      instantiate: async (di) => (await di.inject(reactiveInjectionToken)).get(),
    }),
  });

/**
 * Reads the observable itself, so call it within a computed or reaction if the result is to follow
 * changes.
 */
const isConnected = (di: Di, clusterId: string) =>
  di.inject(isClusterConnectedInjectionToken, clusterId).get();

export const allClustersBunch = getLists(
  allClustersInjectionToken,
  allClustersReactiveInjectionToken,
  () => true,
);

export const connectedClustersBunch = getLists(
  connectedClustersInjectionToken,
  connectedClustersReactiveInjectionToken,
  isConnected,
);

/**
 * The exact opposite of the connected list, so a recorded cluster is in one of the two, also while
 * it is still connecting or has failed.
 */
export const nonConnectedClustersBunch = getLists(
  nonConnectedClustersInjectionToken,
  nonConnectedClustersReactiveInjectionToken,
  (di, clusterId) => !isConnected(di, clusterId),
);

export const clusterIsConnectedReactiveInjectable = getInjectable({
  id: "cluster-is-connected-reactive",
  injectionToken: clusterIsConnectedReactiveInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const cluster = di.inject(clusterRecordInjectionToken, clusterId);
    // For an id that never gets a record this never resolves. `expectKnownClusterInjectable`
    // rejects instead of waiting.
    await when(() => cluster.get() !== undefined);

    return di.inject(isClusterConnectedInjectionToken, clusterId);
  },
});

export const clusterIsConnectedInjectable = getInjectable({
  id: "cluster-is-connected",
  injectionToken: clusterIsConnectedInjectionToken,
  lifecycle: lifecycleEnum.transient,
  instantiate: async (di, clusterId: string) =>
    (await di.inject(clusterIsConnectedReactiveInjectionToken, clusterId)).get(),
});

export const expectKnownClusterInjectable = getInjectable({
  id: "expect-known-cluster",
  injectionToken: expectKnownClusterInjectionToken,
  lifecycle: lifecycleEnum.transient,
  instantiate: async (di, clusterId: string) => {
    if (!di.inject(clusterRecordInjectionToken, clusterId).get()) {
      // The name lets callers tell this error from others without a class of its own. As the
      // function is async, they get it as a rejection.
      throw Object.assign(new Error(`Ostrel knows no cluster "${clusterId}".`), {
        name: unknownClusterErrorName,
      });
    }
  },
});
