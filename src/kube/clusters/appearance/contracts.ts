import type { IComputedValue, IObservableValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// The colour or image and the name by which users know a cluster

export type ClusterAppearance =
  | { readonly type: "background"; readonly background: string }
  | { readonly type: "image"; readonly image: string };

export const clusterAppearanceStateInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<ClusterAppearance | undefined>
>({ id: "cluster-appearance-state", cardinality: "one" })();

/** The chosen name, if there is one. */
export const clusterDisplayNameStateInjectionToken = getInjectionToken2<
  (clusterId: string) => IObservableValue<string | undefined>
>({ id: "cluster-display-name-state", cardinality: "one" })();

/** A colour for every cluster: chosen, or made of its image or id. */
export const clusterAppearanceColourInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<string>
>({ id: "cluster-appearance-colour", cardinality: "one" })();

export const clusterAppearanceImageInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<string | undefined>
>({ id: "cluster-appearance-image", cardinality: "one" })();

export const setClusterAppearanceColourInjectionToken = getInjectionToken2<
  (clusterId: string) => (colour: string) => void
>({ id: "set-cluster-appearance-colour", cardinality: "one" })();

export const setClusterAppearanceImageInjectionToken = getInjectionToken2<
  (clusterId: string) => (image: string) => void
>({ id: "set-cluster-appearance-image", cardinality: "one" })();

export const clearClusterAppearanceInjectionToken = getInjectionToken2<
  (clusterId: string) => () => void
>({ id: "clear-cluster-appearance", cardinality: "one" })();

/** The chosen name, or that of the context, and the file that it comes from beside equal names. There is none for a cluster that the catalog doesn't have. */
export const clusterDisplayNameInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<string | undefined>
>({ id: "cluster-display-name", cardinality: "one" })();

/** Without a name, the cluster has that of its context again. */
export const setClusterDisplayNameInjectionToken = getInjectionToken2<
  (clusterId: string) => (name: string | undefined) => void
>({ id: "set-cluster-display-name", cardinality: "one" })();

/** Finds the colour that there is most of in an image. Only a page can look at one. */
export const findDominantColourInjectionToken = getInjectionToken2<
  () => (image: string) => Promise<string | undefined>
>({ id: "find-dominant-colour", cardinality: "zero-or-one" })();

// The same as features of windows ask for it. Each waits until the cluster is known.

const getTokensForFeatures = <Value>(id: string) => ({
  now: getInjectionToken2<(clusterId: string) => Promise<Value>>({ id, cardinality: "one" })(),
  reactive: getInjectionToken2<(clusterId: string) => Promise<IComputedValue<Value>>>({
    id: `${id}-reactive`,
    cardinality: "one",
  })(),
});

const name = getTokensForFeatures<string>("cluster-name");
const color = getTokensForFeatures<string>("cluster-color");
const icon = getTokensForFeatures<string | undefined>("cluster-icon");

export const clusterNameInjectionToken = name.now;
export const clusterNameReactiveInjectionToken = name.reactive;
/** An empty text while the user does not want to tell clusters apart by colour. */
export const clusterColorInjectionToken = color.now;
export const clusterColorReactiveInjectionToken = color.reactive;
/** The source of an image, if the cluster has one. */
export const clusterIconInjectionToken = icon.now;
export const clusterIconReactiveInjectionToken = icon.reactive;

/** A cluster as features show it. There is one object for each cluster. */
export type ShownCluster = {
  readonly id: string;
  readonly name: IComputedValue<string>;
  readonly isConnected: IComputedValue<boolean>;
  readonly color: IComputedValue<string>;
  readonly icon: IComputedValue<string | undefined>;
};

export const shownClusterInjectionToken = getInjectionToken2<(clusterId: string) => ShownCluster>({
  id: "shown-cluster",
  cardinality: "one",
})();

const getRecordTokens = (id: string) => ({
  now: getServiceInjectionToken<Promise<readonly ShownCluster[]>>(id),
  reactive: getServiceInjectionToken<Promise<IComputedValue<readonly ShownCluster[]>>>(
    `${id}-reactive`,
  ),
});

const all = getRecordTokens("all-cluster-records");
const connected = getRecordTokens("connected-cluster-records");
const nonConnected = getRecordTokens("non-connected-cluster-records");

export const allClusterRecordsInjectionToken = all.now;
export const allClusterRecordsReactiveInjectionToken = all.reactive;
export const connectedClusterRecordsInjectionToken = connected.now;
export const connectedClusterRecordsReactiveInjectionToken = connected.reactive;
export const nonConnectedClusterRecordsInjectionToken = nonConnected.now;
export const nonConnectedClusterRecordsReactiveInjectionToken = nonConnected.reactive;
