/*
 * Declares three navigator item kinds found in a cluster: page groups, custom resource groups and
 * pages. Each declaration ties entity kinds to functions that turn an entity into an item and its
 * path of ids. All three share one rule for where they are found, which points at the cluster
 * itself.
 */
import {
  clusterCustomResourceGroupNavigatorItemKind,
  clusterGroupNavigatorItemKind,
  clusterNavigatorItemKind,
  clusterPageNavigatorItemKind,
} from "#catalog/clusters/contracts.ts";
import { getNavigatorItemKindId } from "#catalog/navigator-items/contracts.ts";
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import {
  type ClusterGroupSpec,
  type ClusterPageSpec,
  kubernetesClusterContextCustomResourceGroupKind,
  kubernetesClusterContextGroupKind,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";

const packageName = "@k8sostrel/cluster-contracts";

const foundUnder = {
  // The result names the cluster item kind and carries only the cluster id. The item's own id is
  // ignored, so a page that sits inside a group is also reported under the cluster and not under
  // the group.
  instantiate: () => () => (clusterId: string, _id: string) => ({
    kind: getNavigatorItemKindId(clusterNavigatorItemKind as string, []),
    ids: [clusterId],
  }),
};

const toGroup = ({ metadata, spec }: Entity) => {
  // The cast is unchecked, so this may only be given entities whose spec holds clusterId and
  // groupId. The cluster id comes first in the path: cluster "c1" and group "helm" give the ids
  // ["c1", "helm"] and the item id "helm".
  const { clusterId, groupId } = spec as ClusterGroupSpec;

  return {
    item: { id: groupId, name: metadata.name },
    ids: [clusterId, groupId] as [string, string],
  };
};

const toPage = ({ metadata, spec }: Entity) => {
  // A page is identified by its path and not by its metadata id, so the item id equals the last of
  // the ids. The tuple cast is needed because the array literal would otherwise be inferred as
  // string[].
  const { clusterId, path } = spec as ClusterPageSpec;

  return { item: { id: path, name: metadata.name }, ids: [clusterId, path] as [string, string] };
};

export const clusterGroupNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: clusterGroupNavigatorItemKind,
  description:
    "A group of pages inside a cluster: Workloads, Config, Network, Storage, Helm, Access Control, Custom Resources and the rest. A source under it is asked with the cluster id and the group id.",
  exportedAs: { packageName, exportName: "clusterGroupNavigatorItemKind" },
  entityKinds: [kubernetesClusterContextGroupKind],
  toItem: (entity) => toGroup(entity).item,
  toIds: (entity) => toGroup(entity).ids,
  foundUnder,
});

export const clusterCustomResourceGroupNavigatorItemKindBunch =
  getLegacyNavigatorItemKindInjectableBunch({
    kind: clusterCustomResourceGroupNavigatorItemKind,
    description:
      "A folder of the custom resources of one API group, inside a cluster's Custom Resources. A source under it is asked with the cluster id and the API group.",
    exportedAs: { packageName, exportName: "clusterCustomResourceGroupNavigatorItemKind" },
    entityKinds: [kubernetesClusterContextCustomResourceGroupKind],
    toItem: (entity) => toGroup(entity).item,
    toIds: (entity) => toGroup(entity).ids,
    foundUnder,
  });

/**
 * One item kind covers two entity kinds here, so the specs of both have to provide clusterId and
 * path.
 */
export const clusterPageNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: clusterPageNavigatorItemKind,
  description:
    "A page inside a cluster: Overview, Nodes, Pods, a custom resource's, any of them. A leaf, for menu items over pages; nothing hangs under it. Its ids are the cluster id and the page's path.",
  exportedAs: { packageName, exportName: "clusterPageNavigatorItemKind" },
  entityKinds: [kubernetesResourceDescriptorKind, kubernetesGenericCrdResourceDescriptorKind],
  toItem: (entity) => toPage(entity).item,
  toIds: (entity) => toPage(entity).ids,
  foundUnder,
});
