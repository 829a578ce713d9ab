/*
 * Keeps a chosen look and a chosen name for each cluster id, and derives from them the colour,
 * image and name to show. The setters only write to the two boxes; the computed values read the
 * same boxes by cluster id, so a change reaches them without a further call. Where nothing is
 * chosen, the colour comes from the id and the name from the cluster's record. For names that
 * several clusters share, the records are first grouped by name, and each namesake then gets an
 * ending that tells it apart.
 */
import { action, computed, observable } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { hashText } from "#core/utilities/texts/hash.ts";
import { getTellingEnd } from "#core/utilities/texts/telling-ends.ts";
import { ensurePersistenceInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ClusterRecord,
  clusterRecordInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import {
  type ClusterAppearance,
  clearClusterAppearanceInjectionToken,
  clusterAppearanceColourInjectionToken,
  clusterAppearanceImageInjectionToken,
  clusterAppearanceStateInjectionToken,
  clusterDisplayNameInjectionToken,
  clusterDisplayNameStateInjectionToken,
  findDominantColourInjectionToken,
  setClusterAppearanceColourInjectionToken,
  setClusterAppearanceImageInjectionToken,
  setClusterDisplayNameInjectionToken,
} from "./contracts.ts";

export const clusterAppearanceStateInjectable = getInjectable({
  id: "cluster-appearance-state",
  injectionToken: clusterAppearanceStateInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    di.inject(ensurePersistenceInjectionToken)(clusterId);

    // MobX keeps the object by reference here and doesn't notice a change within it, so whoever
    // writes must put in a new object, as the setters below do.
    return observable.box<ClusterAppearance | undefined>(undefined, { deep: false });
  },
});

export const clusterDisplayNameStateInjectable = getInjectable({
  id: "cluster-display-name-state",
  injectionToken: clusterDisplayNameStateInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    di.inject(ensurePersistenceInjectionToken)(clusterId);

    return observable.box<string | undefined>();
  },
});

/** A dark colour that always belongs to the same text. */
export const hashedColourFromStringInjectable = getInjectable({
  id: "hashed-colour-from-string",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, text: string) => {
    const hash = hashText(text);
    // Each part comes from other bits of the hash, so that texts with a similar hue may still
    // differ in the rest. Saturation stays within 55 to 84 and lightness within 32 to 43. A hash
    // of 1000 gives hue 280, saturation 55 + 1 and lightness 32 + 0: "hsl(280, 56%, 32%)".
    const hue = hash % 360;
    const saturation = 55 + ((hash >>> 9) % 30);
    const lightness = 32 + ((hash >>> 17) % 12);

    return `hsl(${hue}, ${saturation}%, ${lightness}%)`;
  },
});

/** The main colour of an image, once it has been found. Clusters with the same image share it. */
export const dominantColourOfImageInjectable = getInjectable({
  id: "dominant-colour-of-image",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, image: string) => {
    // There may be no finder at all. The colour is then undefined, just as after a failure.
    const [findDominantColour] = di.injectMany(findDominantColourInjectionToken);

    // The async wrapper turns an error thrown at once into a rejection too, so that the one catch
    // covers both.
    return asReactive((async () => findDominantColour?.(image))().catch(() => undefined));
  },
});

export const clusterAppearanceColourInjectable = getInjectable({
  id: "cluster-appearance-colour",
  injectionToken: clusterAppearanceColourInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);

    return computed(() => {
      const chosen = appearance.get();

      if (!chosen) {
        // Taken from the id and not from the name, so that a new name leaves the colour as it was.
        return di.inject(hashedColourFromStringInjectable, clusterId);
      }

      // Only a chosen image gets as far as the search for its colour, as that is injected in this
      // branch alone. While the search runs, or when it finds nothing, the primary colour of the
      // page stands in.
      return chosen.type === "background"
        ? chosen.background
        : (di.inject(dominantColourOfImageInjectable, chosen.image).get() ?? "var(--primary)");
    });
  },
});

export const clusterAppearanceImageInjectable = getInjectable({
  id: "cluster-appearance-image",
  injectionToken: clusterAppearanceImageInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);

    return computed(() => {
      const chosen = appearance.get();

      return chosen?.type === "image" ? chosen.image : undefined;
    });
  },
});

export const setClusterAppearanceColourInjectable = getInjectable({
  id: "set-cluster-appearance-colour",
  injectionToken: setClusterAppearanceColourInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);

    // Replaces the whole choice: a colour set after an image drops the image, and the other way
    // round.
    return action((background: string) => appearance.set({ type: "background", background }));
  },
});

export const setClusterAppearanceImageInjectable = getInjectable({
  id: "set-cluster-appearance-image",
  injectionToken: setClusterAppearanceImageInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);

    return action((image: string) => appearance.set({ type: "image", image }));
  },
});

export const clearClusterAppearanceInjectable = getInjectable({
  id: "clear-cluster-appearance",
  injectionToken: clearClusterAppearanceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);

    // Leads back to the colour made from the id, and to no image.
    return action(() => appearance.set(undefined));
  },
});

export const ownNameOfClusterInjectable = getInjectable({
  id: "own-name-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const displayName = di.inject(clusterDisplayNameStateInjectionToken, clusterId);
    const cluster = di.inject(clusterRecordInjectionToken, clusterId);

    // An empty text counts as a chosen name, since only null and undefined give way to the
    // record's name. Without a choice and a record, the name is undefined.
    return computed(() => displayName.get() ?? cluster.get()?.name);
  },
});

export const clustersByOwnNameInjectable = make("clusters-by-own-name", (di) => {
  const clusters = di.inject(clusterRecordsInjectionToken);

  // Groups by the names before any ending is added. The displayed names are made from these
  // groups, so grouping by those would run in a circle. One map serves all clusters, and is made
  // anew when a record or any of these names changes.
  return computed(() =>
    Map.groupBy(clusters.get(), ({ id }) => di.inject(ownNameOfClusterInjectable, id).get()),
  );
});

const getPath = ({ origin, kubeconfigFilePath }: ClusterRecord) => origin ?? kubeconfigFilePath;

/** What tells a cluster from others of its name: where it is in its cloud, or the file that it comes from. */
const getOrigin = (cluster: ClusterRecord, namesakes: readonly ClusterRecord[]) => {
  const others = namesakes.filter(({ id }) => id !== cluster.id).map(getPath);

  // Contexts of one kubeconfig have the same path if they have no origin. Where no telling end is
  // found, the name of the context serves instead.
  return getTellingEnd(getPath(cluster), others) ?? cluster.contextName;
};

export const clusterDisplayNameInjectable = getInjectable({
  id: "cluster-display-name",
  injectionToken: clusterDisplayNameInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const ownName = di.inject(ownNameOfClusterInjectable, clusterId);
    const byName = di.inject(clustersByOwnNameInjectable);

    return computed(() => {
      const name = ownName.get();
      const namesakes = byName.get().get(name) ?? [];
      // A cluster without a record is in no group, so a name chosen for it stays without an
      // ending.
      const cluster = namesakes.find(({ id }) => id === clusterId);

      // With two clusters named "prod", both get an ending, not just the second. Once one of them
      // is renamed, the other is plain "prod" again.
      return cluster && namesakes.length > 1 ? `${name} (${getOrigin(cluster, namesakes)})` : name;
    });
  },
});

export const setClusterDisplayNameInjectable = getInjectable({
  id: "set-cluster-display-name",
  injectionToken: setClusterDisplayNameInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const displayName = di.inject(clusterDisplayNameStateInjectionToken, clusterId);

    // Undefined takes the chosen name away, and the one in the record shows again.
    return action((name: string | undefined) => displayName.set(name));
  },
});
