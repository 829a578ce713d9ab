/*
 * Collects facts about a connected cluster, such as its version, distribution and nodes, and
 * stores them in its observable metadata. The requests run at the same time, and a read that fails
 * gives undefined instead of an error. Only the version is indispensable: without it, or after an
 * abort, nothing is stored. The remaining facts are compared with the stored ones, and those that
 * differ are written in one action.
 */
import { createHash } from "node:crypto";
import { countBy, isEqual } from "es-toolkit";
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import {
  type ClusterMetadataValue,
  clusterMetadataInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { getClusterApiUrlInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { clusterIdentityInjectable } from "./cluster-identity.ts";
import { detectDistribution } from "./distribution.ts";
import { fetchJsonInjectable } from "./fetch-json.ts";

type Version = { readonly gitVersion: string };
type Root = { readonly paths?: readonly string[] };
type Labelled = { readonly metadata: { readonly labels?: Readonly<Record<string, string>> } };
type List = { readonly items: readonly Labelled[] | null };

/** Nodes tell much, and large clusters have many of them. */
const onlyMetadata = {
  accept: "application/json;as=PartialObjectMetadataList;g=meta.k8s.io;v=v1,application/json",
};

const instanceTypeLabel = "node.kubernetes.io/instance-type";

/** Keeps facts about a connected cluster. What the user may not know stays as it was. */
export const refreshMetadataInjectable = getInjectable({
  id: "refresh-cluster-metadata",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(fetchJsonInjectable, clusterId);
    const { get: getIdentity } = di.inject(clusterIdentityInjectable, clusterId);
    const metadata = di.inject(clusterMetadataInjectionToken, clusterId);
    const clusters = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

    return async (signal: AbortSignal): Promise<void> => {
      // Swallows the error, so that a user who may not list nodes still gets the version. An abort
      // turns into undefined as well, which is why the signal is checked after the reads.
      const read = async <Answer>(path: string, headers = {}) =>
        fetchJson(path, { signal, headers }).then(
          (answer) => answer as Answer,
          () => undefined,
        );

      const getApiUrl = await di.inject(getClusterApiUrlInjectionToken, clusterId);
      const [version, root, nodes, apiUrl] = await Promise.all([
        read<Version>("/version"),
        read<Root>("/"),
        read<List>("/api/v1/nodes", onlyMetadata),
        getApiUrl({ signal }),
      ]);

      if (signal.aborted || !version) {
        return;
      }

      // A node without labels still gets an entry, because the length of this list serves as the
      // number of nodes.
      const labels = nodes?.items?.map((node) => node.metadata.labels ?? {}) ?? [];
      const entity = asNonReactive(clusters).find((each) => each.metadata.id === clusterId);
      const kubeSystemId = getIdentity();
      // The address of the API is only the second choice. The id below is a hash of the one in
      // use, so it changes once getIdentity has an answer.
      const identity = kubeSystemId ?? unwrapResultOrUndefined(apiUrl) ?? "";

      // Undefined marks what could not be learnt, and the loop below skips it. So nodes that may
      // not be read keep their earlier number, while an empty list gives 0. Three nodes, two
      // labelled "large" and one without a type, give { large: 2, unknown: 1 }.
      const facts: Readonly<Record<string, ClusterMetadataValue | undefined>> = {
        id: identity && createHash("sha256").update(identity).digest("hex"),
        kubeSystemId,
        version: version.gitVersion,
        distribution: detectDistribution({
          version: version.gitVersion,
          nodeLabels: new Set(labels.flatMap(Object.keys)),
          catalogSpec: entity && isKubernetesClusterContext(entity) ? entity.spec : {},
          paths: root?.paths ?? [],
        }),
        nodes: nodes && labels.length,
        nodeTypes: nodes && countBy(labels, (each) => each[instanceTypeLabel] ?? "unknown"),
        lastSeen: new Date().toISOString(),
      };

      // Values are compared by content, since countBy makes a new object each time. The time in
      // lastSeen moves on, so it is written even when all else is the same.
      runInAction(() => {
        for (const [key, value] of Object.entries(facts)) {
          // Every change is written to the disk, and told to all windows.
          if (value !== undefined && !isEqual(metadata.get(key), value)) {
            metadata.set(key, value);
          }
        }
      });
    };
  },
});
