import { getInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import {
  type ContributedEntity,
  type Entity,
  type EntityKind,
  entityApiVersion,
} from "#kube/entities/contracts.ts";

/** The folder at the top that all sources of clusters list under: `{ apiVersion, kind: autoDiscoveredEntityKind }`. */
export const autoDiscoveredEntityKind = "AutoDiscovered";

/** A cluster: one context of one kubeconfig. Its `metadata.id` is the cluster id. */
export const kubernetesClusterContextKind = "KubernetesClusterContext";

/** Clouds and spaces add fields of their own. */
export type ClusterContextSpec = {
  readonly contextName: string;
  readonly filePath: string;
  readonly [field: string]: unknown;
};

/** A folder of pages in a cluster, such as "Workloads". */
export const kubernetesClusterContextGroupKind = "KubernetesClusterContextGroup";

/** The folder of the custom resources of one API group, which is the `groupId`. */
export const kubernetesClusterContextCustomResourceGroupKind =
  "KubernetesClusterContextCustomResourceGroup";

export type ClusterGroupSpec = { readonly groupId: string; readonly clusterId: string };

/** A page of a cluster, such as its list of pods. */
export const kubernetesResourceDescriptorKind = "KubernetesResourceDescriptor";

/** The page of the custom resources of one kind. */
export const kubernetesGenericCrdResourceDescriptorKind = "KubernetesGenericCrdResourceDescriptor";

/** The path of a list is that of its API without the version: "/api/pods", "/apis/apps/deployments". */
export type ClusterPageSpec = { readonly path: string; readonly clusterId: string };

export const accessControlGroupId = "access-control";
export const configGroupId = "config";
export const customResourcesGroupId = "custom-resources";
export const helmGroupId = "helm";
export const networkGroupId = "network";
export const securityCenterGroupId = "security-center";
export const storageGroupId = "storage";
export const workloadsGroupId = "workloads";

const createFor =
  <Spec>(kind: string) =>
  ({
    metadata,
    spec,
  }: {
    readonly metadata: ContributedEntity["metadata"];
    readonly spec: Spec;
  }): ContributedEntity<Spec> => ({ apiVersion: entityApiVersion, kind, metadata, spec });

export const createKubernetesClusterContext = createFor<ClusterContextSpec>(
  kubernetesClusterContextKind,
);

export const createKubernetesClusterContextGroup = createFor<ClusterGroupSpec>(
  kubernetesClusterContextGroupKind,
);

export const createKubernetesClusterContextCustomResourceGroup = createFor<ClusterGroupSpec>(
  kubernetesClusterContextCustomResourceGroupKind,
);

export const createKubernetesResourceKind = createFor<ClusterPageSpec>(
  kubernetesResourceDescriptorKind,
);

export const createKubernetesGenericCrdResourceKind = createFor<ClusterPageSpec>(
  kubernetesGenericCrdResourceDescriptorKind,
);

const isOfKind =
  <Spec>(kind: string) =>
  (entity: EntityKind): entity is Entity<Spec> & { readonly spec: Spec } =>
    entity.kind === kind;

export const isKubernetesClusterContext = isOfKind<ClusterContextSpec>(
  kubernetesClusterContextKind,
);

export const isKubernetesClusterContextGroup = isOfKind<ClusterGroupSpec>(
  kubernetesClusterContextGroupKind,
);

export const isKubernetesClusterContextCustomResourceGroup = isOfKind<ClusterGroupSpec>(
  kubernetesClusterContextCustomResourceGroupKind,
);

export const isKubernetesResourceDescriptor = isOfKind<ClusterPageSpec>(
  kubernetesResourceDescriptorKind,
);

export const isKubernetesGenericCrdResourceDescriptor = isOfKind<ClusterPageSpec>(
  kubernetesGenericCrdResourceDescriptorKind,
);

export const isAnyKubernetesResourceDescriptor = (
  entity: EntityKind,
): entity is Entity<ClusterPageSpec> & { readonly spec: ClusterPageSpec } =>
  isKubernetesResourceDescriptor(entity) || isKubernetesGenericCrdResourceDescriptor(entity);

/**
 * What a group of a cluster holds, made for each cluster id: one entity, or a list that changes. Groups that
 * are contributed so are filled in the same way.
 *
 *     injectionToken: childOfGroupWatcherInjectionToken.for(networkGroupId),
 */
export const childOfGroupWatcherInjectionToken = getInjectionToken<
  ContributedEntity | Reactive<readonly ContributedEntity[]>,
  string
>({ id: "child-of-group-watcher" });
