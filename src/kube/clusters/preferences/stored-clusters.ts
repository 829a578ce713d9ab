/*
 * Translates between the cluster records of the configuration file and the observable state that
 * the application keeps for a cluster. On loading, a record is validated and then spread over many
 * small states, all found by the cluster's id. On saving, a computed per cluster reads those same
 * states and rebuilds the record without its empty parts. The set of known clusters links the two
 * ways: loading adds ids to it, and saving walks through it. Records that fail validation bypass
 * the states and are written back as they came.
 */
import { computed, observable, runInAction } from "mobx";
import { z } from "zod";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import {
  clusterAppearanceStateInjectionToken,
  clusterDisplayNameStateInjectionToken,
  setClusterDisplayNameInjectionToken,
} from "#kube/clusters/appearance/contracts.ts";
import {
  clusterLabelsInjectionToken,
  clusterMetadataInjectionToken,
  knownClustersForPersistenceInjectionToken,
} from "#kube/clusters/contracts.ts";
import type { StoredState } from "#storage/configuration-stores/contracts.ts";
import {
  clusterAccessibleNamespacesPreferencesInjectionToken,
  clusterDefaultNamespacePreferenceInjectionToken,
  clusterHiddenMetricsPreferenceInjectionToken,
  clusterHttpsProxyPreferenceInjectionToken,
  clusterImagePullSecretPreferenceInjectionToken,
  clusterNodeShellImagePreferenceInjectionToken,
  clusterPrometheusKindInjectionToken,
  clusterPrometheusPreferencesInjectionToken,
  clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
  metricsSourceUserPreferenceInjectionToken,
} from "./contracts.ts";

/**
 * The scalars that metadata may hold, either directly or one level down in a record. `null`,
 * arrays and deeper nesting fail the validation.
 */
const plainValue = z.union([z.string(), z.number(), z.boolean()]);

/**
 * Validation is all or nothing: `id` is the one required field, but an optional field of the wrong
 * type refuses the whole record. For instance, a Prometheus `port` of `"9090"` fails because it is
 * a string. Keys that the schema doesn't name are stripped by zod, so a new preference must be
 * added here as well as to the reading and writing below.
 */
const toStoredCluster = toValidatingTransformer(
  z.object({
    id: z.string().min(1),
    preferences: z
      .object({
        terminalCWD: z.string(),
        clusterName: z.string(),
        httpsProxy: z.string(),
        nodeShellImage: z.string(),
        imagePullSecret: z.string(),
        defaultNamespace: z.string(),
        icon: z.union([
          z.string(),
          z.object({ type: z.literal("image"), image: z.string() }),
          z.object({ type: z.literal("background"), background: z.string() }),
        ]),
        hiddenMetrics: z.array(z.string()),
        prometheus: z.object({ namespace: z.string(), service: z.string(), port: z.number() }),
        prometheusProvider: z.object({ type: z.string() }),
        metricsSource: z.string(),
      })
      .partial()
      .optional(),
    metadata: z
      .array(z.tuple([z.string(), z.union([plainValue, z.record(z.string(), plainValue)])]))
      .optional(),
    accessibleNamespaces: z.array(z.string()).optional(),
    labels: z.record(z.string(), z.string()).optional(),
    server: z.string().optional(),
  }),
);

/** Brings all that is known of a cluster to what a record says. What it lacks is cleared. */
export const updateClusterInjectablesFromClusterStorageInjectable = make(
  "update-cluster-data-to-match-storage",
  (di) =>
    (raw: unknown): Result<undefined> =>
      runInAction(() => {
        // Validated before the first write, so a refused record leaves the state of its cluster as
        // it was.
        const record = toStoredCluster(raw);

        if (!record.isOk) {
          return record;
        }

        // The empty default lets a record of nothing but an id take the same path as a full one:
        // each preference is then `undefined`, which is what clears the state of an earlier load.
        const { id, preferences = {}, metadata, accessibleNamespaces, labels } = record.value;
        const { icon, prometheus: settings, prometheusProvider } = preferences;

        // From here on `toStorage` includes this cluster. Without the id in this set, the states
        // below would be filled but never written.
        di.inject(knownClustersForPersistenceInjectionToken).add(id);
        di.inject(clusterDefaultNamespacePreferenceInjectionToken, id).set(
          preferences.defaultNamespace,
        );
        di.inject(setClusterDisplayNameInjectionToken, id)(preferences.clusterName);
        // The content is replaced and not the set, because the computed record of this cluster
        // holds on to the same instance.
        replaceObservableSet(
          di.inject(clusterHiddenMetricsPreferenceInjectionToken, id),
          preferences.hiddenMetrics ?? [],
        );
        di.inject(clusterHttpsProxyPreferenceInjectionToken, id).set(preferences.httpsProxy);
        // A bare string is taken as an image: `"abc"` becomes `{ type: "image", image: "abc" }`.
        // Saving reads the state, so the object form is what gets written afterwards.
        di.inject(clusterAppearanceStateInjectionToken, id).set(
          typeof icon === "string" ? { type: "image", image: icon } : icon,
        );
        di.inject(clusterImagePullSecretPreferenceInjectionToken, id).set(
          preferences.imagePullSecret,
        );
        di.inject(clusterNodeShellImagePreferenceInjectionToken, id).set(
          preferences.nodeShellImage,
        );
        di.inject(metricsSourceUserPreferenceInjectionToken, id).setSelectedId(
          preferences.metricsSource,
        );

        // A function, so the persisted kind is looked up just when the record has settings but no
        // kind. With settings and no provider, the result is those settings plus the persisted
        // kind, or `""` if there is none. With a provider type of `""` and no settings, the
        // preference becomes `undefined`.
        const getPersistedKind = () =>
          di.inject(clusterPrometheusKindInjectionToken, id).reactive.current()?.get() ?? "";

        // A persisted kind alone doesn't count: it may arrive before the record that has lost its own.
        di.inject(clusterPrometheusPreferencesInjectionToken, id).set(
          settings || prometheusProvider?.type
            ? { settings, kind: prometheusProvider?.type || getPersistedKind() }
            : undefined,
        );
        di.inject(clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken, id).set(
          preferences.terminalCWD,
        );
        // `replace` also removes the keys that the record lacks, where merging would keep them.
        // Should a key occur twice among the tuples, the later one wins.
        di.inject(clusterMetadataInjectionToken, id).replace(metadata ?? []);
        replaceObservableSet(
          di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, id),
          accessibleNamespaces ?? [],
        );
        di.inject(clusterLabelsInjectionToken, id).replace(labels ?? {});

        return result.ok();
      }),
);

/** The fields that are set, or nothing if none is. */
const flattenStorageOutput = <Fields extends object>(
  fields: Fields,
): Partial<Fields> | undefined => {
  // The filter looks at the values one level deep. Nested objects therefore have to be flattened
  // before they are passed in, as `storedClusterInjectable` does with the preferences.
  const set = Object.entries(fields).filter(([, value]) => isDefined(value));

  return set.length > 0 ? (Object.fromEntries(set) as Partial<Fields>) : undefined;
};

/**
 * Copies the items into a plain array, so that no observable collection ends up in the record. An
 * empty set gives `undefined`, which `flattenStorageOutput` then drops; a set of `"cpu"` gives
 * `["cpu"]`.
 */
const unlessEmpty = <Item>(items: Iterable<Item>): readonly Item[] | undefined => {
  const list = [...items];

  return list.length > 0 ? list : undefined;
};

/**
 * The counterpart of `updateClusterInjectablesFromClusterStorageInjectable`: a field that is set
 * there but not read here would be lost with the next saving. As a singleton per id, its computed
 * is shared by whoever asks for the same cluster.
 */
export const storedClusterInjectable = getInjectable({
  id: "stored-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, id: string) => {
    // The states are injected once, outside the computed, and merely read inside it. That works
    // because loading changes their content and leaves the instances in place.
    const defaultNamespace = di.inject(clusterDefaultNamespacePreferenceInjectionToken, id);
    const clusterName = di.inject(clusterDisplayNameStateInjectionToken, id);
    const hiddenMetrics = di.inject(clusterHiddenMetricsPreferenceInjectionToken, id);
    const httpsProxy = di.inject(clusterHttpsProxyPreferenceInjectionToken, id);
    const icon = di.inject(clusterAppearanceStateInjectionToken, id);
    const imagePullSecret = di.inject(clusterImagePullSecretPreferenceInjectionToken, id);
    const nodeShellImage = di.inject(clusterNodeShellImagePreferenceInjectionToken, id);
    const prometheus = di.inject(clusterPrometheusPreferencesInjectionToken, id);
    const terminalCWD = di.inject(
      clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
      id,
    );
    const metricsSource = di.inject(metricsSourceUserPreferenceInjectionToken, id);
    const metadata = di.inject(clusterMetadataInjectionToken, id);
    const accessibleNamespaces = di.inject(
      clusterAccessibleNamespacesPreferencesInjectionToken,
      id,
    );
    const labels = di.inject(clusterLabelsInjectionToken, id);

    // A cluster with nothing set comes out as `{ id }`: the inner call returns `undefined` for the
    // preferences, the outer one then finds no field either, and spreading `undefined` adds
    // nothing. With just a default namespace of `"dev"` it is `{ id, preferences: {
    // defaultNamespace: "dev" } }`.
    return computed(() => ({
      id,
      ...flattenStorageOutput({
        preferences: flattenStorageOutput({
          defaultNamespace: defaultNamespace.get(),
          clusterName: clusterName.get(),
          hiddenMetrics: unlessEmpty(hiddenMetrics),
          httpsProxy: httpsProxy.get(),
          icon: icon.get(),
          imagePullSecret: imagePullSecret.get(),
          nodeShellImage: nodeShellImage.get(),
          prometheus: prometheus.get()?.settings,
          prometheusProvider: prometheus.get() && { type: prometheus.get()?.kind },
          terminalCWD: terminalCWD.get(),
          metricsSource: metricsSource.getSelectedId(),
        }),
        metadata: unlessEmpty(metadata),
        accessibleNamespaces: unlessEmpty(accessibleNamespaces),
        labels: labels.size > 0 ? Object.fromEntries(labels) : undefined,
      }),
    }));
  },
});

/**
 * Reads the computed at the time of the call. When called inside a reaction or another computed,
 * as through `toStorage`, the caller comes to depend on the states of that cluster.
 */
export const getClusterModelJsonInjectable = make(
  "get-cluster-model-json",
  (di) => (clusterId: string) => di.inject(storedClusterInjectable, clusterId).get(),
);

/** Reads and writes what the file holds. */
export const storedClustersInjectable = make("stored-clusters", (di) => {
  const updateCluster = di.inject(updateClusterInjectablesFromClusterStorageInjectable);
  const getClusterModelJson = di.inject(getClusterModelJsonInjectable);
  const knownClusters = di.inject(knownClustersForPersistenceInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  // They are somebody's preferences, though of no use to this version.
  const refused = observable.array<unknown>([], { deep: false });

  return {
    // One batch for the whole file, so reactions run after the last record and don't see, or save,
    // a half-loaded list.
    fromStorage: ({ clusters }: StoredState) =>
      runInAction(() => {
        // Without this, loading a second time would add the same refused records again and
        // `toStorage` would write them twice.
        refused.clear();

        // A missing or malformed list counts as empty. Clusters that are already known but absent
        // from the list stay known and keep their state.
        for (const record of Array.isArray(clusters) ? clusters : []) {
          const updated = updateCluster(record);

          if (!updated.isOk) {
            logWarning(`Failed to update/create a cluster: ${formatUnknownError(updated.error)}`);
            // The array is shallow, so MobX doesn't convert the record and it goes back into the
            // file with its unknown fields intact.
            refused.push(record);
          }
        }
      }),
    // Known clusters come first, then the refused records. With `a` and `b` known and `r` refused,
    // the list is `a`, `b`, `r`. The order of the known ones is that of their set.
    toStorage: () => ({
      clusters: [...[...knownClusters].map(getClusterModelJson), ...refused],
    }),
  };
});
