/*
 * Builds one object of reactive values for each cluster and serves it in two ways: field by field
 * for a given id, and as lists of all, connected or non-connected clusters. Each way has a
 * reactive form, which resolves to a computed value, and a current form, which reads that value
 * once. The field lookups wait until the cluster has a display name; the lists wait only for their
 * ids.
 */
import { computed, type IComputedValue, when } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  allClustersReactiveInjectionToken,
  connectedClustersReactiveInjectionToken,
  nonConnectedClustersReactiveInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { isClusterConnectedInjectionToken } from "#kube/clusters/records/contracts.ts";
import { enableClusterColorDifferenceInjectable } from "#settings/user-preferences/contracts.ts";
import {
  allClusterRecordsInjectionToken,
  allClusterRecordsReactiveInjectionToken,
  clusterAppearanceColourInjectionToken,
  clusterAppearanceImageInjectionToken,
  clusterColorInjectionToken,
  clusterColorReactiveInjectionToken,
  clusterDisplayNameInjectionToken,
  clusterIconInjectionToken,
  clusterIconReactiveInjectionToken,
  clusterNameInjectionToken,
  clusterNameReactiveInjectionToken,
  connectedClusterRecordsInjectionToken,
  connectedClusterRecordsReactiveInjectionToken,
  nonConnectedClusterRecordsInjectionToken,
  nonConnectedClusterRecordsReactiveInjectionToken,
  type ShownCluster,
  shownClusterInjectionToken,
} from "./contracts.ts";

/**
 * Keyed by cluster id, so the lists and the field lookups share one object for a cluster, and a
 * list that is computed again holds the same objects as before.
 */
export const shownClusterInjectable = getInjectable({
  id: "shown-cluster",
  injectionToken: shownClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, id: string): ShownCluster => {
    const name = di.inject(clusterDisplayNameInjectionToken, id);
    const colour = di.inject(clusterAppearanceColourInjectionToken, id);
    const isTellingApart = di.inject(enableClusterColorDifferenceInjectable);

    // The name falls back to an empty text because the display name can be undefined, for example
    // once the cluster has left the catalog. The colour follows the preference as well: switching
    // it off turns the value into an empty text without a new object.
    return {
      id,
      name: computed(() => name.get() ?? ""),
      isConnected: di.inject(isClusterConnectedInjectionToken, id),
      color: computed(() => (isTellingApart.get() ? colour.get() : "")),
      icon: di.inject(clusterAppearanceImageInjectionToken, id),
    };
  },
});

type Field = "name" | "color" | "icon";

/**
 * Makes the reactive and the current injectable for one field. The field name and the tokens must
 * agree on the type of value, since the cast below hides a mismatch from the compiler.
 */
const getFieldInjectables = <Value extends string | undefined>(
  field: Field,
  reactiveToken: InjectionToken2<(clusterId: string) => Promise<IComputedValue<Value>>>,
  currentToken: InjectionToken2<(clusterId: string) => Promise<Value>>,
) =>
  getInjectableBunch({
    reactive: getInjectable({
      id: reactiveToken.id,
      injectionToken: reactiveToken,
      lifecycle: getKeyedSingletonLifecycle<string>(),
      // A defined display name is the sign that the cluster is known. The wait has no time limit,
      // so for an id that never gets a name the promise stays pending.
      instantiate: async (di, clusterId: string) => {
        const displayName = di.inject(clusterDisplayNameInjectionToken, clusterId);
        await when(() => displayName.get() !== undefined);

        return di.inject(shownClusterInjectionToken, clusterId)[field] as IComputedValue<Value>;
      },
    }),
    current: getInjectable({
      id: currentToken.id,
      injectionToken: currentToken,
      lifecycle: lifecycleEnum.transient,
      // Transient, so each injection reads the value of that moment instead of keeping the first
      // one. The wait for the cluster comes from the reactive form.
      instantiate: (di, clusterId: string) =>
        di.inject(reactiveToken, clusterId).then((value) => value.get()),
    }),
  });

export const clusterNameInjectables = getFieldInjectables(
  "name",
  clusterNameReactiveInjectionToken,
  clusterNameInjectionToken,
);
export const clusterColorInjectables = getFieldInjectables(
  "color",
  clusterColorReactiveInjectionToken,
  clusterColorInjectionToken,
);
export const clusterIconInjectables = getFieldInjectables(
  "icon",
  clusterIconReactiveInjectionToken,
  clusterIconInjectionToken,
);

/**
 * Makes both forms of a list from a token that gives only ids, so membership and order are decided
 * there and not here.
 */
const getListInjectables = (
  idsToken: typeof allClustersReactiveInjectionToken,
  reactiveToken: typeof allClusterRecordsReactiveInjectionToken,
  currentToken: typeof allClusterRecordsInjectionToken,
) =>
  getInjectableBunch({
    reactive: getInjectable({
      id: reactiveToken.id,
      injectionToken: reactiveToken,
      // Only the first arrival of the ids is awaited. Later changes reach the list through the
      // computed value, which maps the ids anew.
      instantiate: async (di) => {
        const ids = await di.inject(idsToken);

        return computed(() => ids.get().map((id) => di.inject(shownClusterInjectionToken, id)));
      },
    }),
    current: getInjectable({
      id: currentToken.id,
      injectionToken: currentToken,
      lifecycle: lifecycleEnum.transient,
      // Gives a snapshot of the list; the objects in it still hold live values.
      instantiate: (di) => di.inject(reactiveToken).then((clusters) => clusters.get()),
    }),
  });

export const allClusterRecordsInjectables = getListInjectables(
  allClustersReactiveInjectionToken,
  allClusterRecordsReactiveInjectionToken,
  allClusterRecordsInjectionToken,
);
export const connectedClusterRecordsInjectables = getListInjectables(
  connectedClustersReactiveInjectionToken,
  connectedClusterRecordsReactiveInjectionToken,
  connectedClusterRecordsInjectionToken,
);
export const nonConnectedClusterRecordsInjectables = getListInjectables(
  nonConnectedClustersReactiveInjectionToken,
  nonConnectedClusterRecordsReactiveInjectionToken,
  nonConnectedClusterRecordsInjectionToken,
);
