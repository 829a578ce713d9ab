/*
 * Declares three kinds of navigator items: the top folder of Kubernetes clusters, the folder of
 * one source, and the cluster itself. Each declaration links a navigator kind to entity kinds and
 * tells how an entity becomes the ids of its item. Only the cluster has behaviour: whether it is
 * ready decides if its children show and if it needs opening, and opening it means connecting.
 */
import {
  clusterNavigatorItemKind,
  clusterSourceNavigatorItemKind,
  kubernetesClustersNavigatorItemKind,
} from "#catalog/clusters/contracts.ts";
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  autoDiscoveredEntityKind,
  kubernetesClusterContextKind,
} from "#kube/clusters/entities/contracts.ts";
import { clusterSourceKind } from "#kube/clusters/records/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";

const packageName = "@k8sostrel/cluster-contracts";
/**
 * A tuple with one entry, since the ids of an item form a list.
 */
const toIds = ({ metadata }: Entity): [id: string] => [metadata.id];

export const kubernetesClustersNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: kubernetesClustersNavigatorItemKind,
  description: "Kubernetes Clusters, at the top, the folder every source of clusters lists under.",
  exportedAs: { packageName, exportName: "kubernetesClustersNavigatorItemKind" },
  entityKinds: [autoDiscoveredEntityKind],
  // There is only one such folder, so it needs no id to tell it apart.
  toIds: () => [],
});

export const clusterSourceNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: clusterSourceNavigatorItemKind,
  description:
    "The folder of the clusters a cluster source lists, inside Kubernetes Clusters; its ids are the source's id.",
  exportedAs: { packageName, exportName: "clusterSourceNavigatorItemKind" },
  entityKinds: [clusterSourceKind],
  toIds,
});

export const clusterNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: clusterNavigatorItemKind,
  description: "A cluster Ostrel knows, wherever it came from.",
  exportedAs: { packageName, exportName: "clusterNavigatorItemKind" },
  entityKinds: [kubernetesClusterContextKind],
  toIds,
  childrenShown: {
    consumptions: [clusterIsReadyInjectionToken],
    // Hands on what clusterIsReady gives for the id without reading it, so the reader can follow
    // its changes. The consumptions above name the token that is injected here.
    instantiate: (di) => () => (clusterId: string) =>
      di.inject(clusterIsReadyInjectionToken)(clusterId),
  },
  needsOpening: {
    consumptions: [clusterIsReadyInjectionToken],
    // Unlike childrenShown, this takes the entity and reads the value at once: a cluster that is
    // ready gives false.
    instantiate:
      (di) =>
      () =>
      ({ metadata }) =>
        !di.inject(clusterIsReadyInjectionToken)(metadata.id).get(),
  },
  open: {
    consumptions: [connectClusterInjectionToken],
    instantiate: (di) => () => (clusterId: string) =>
      di.inject(connectClusterInjectionToken)(clusterId),
  },
});
