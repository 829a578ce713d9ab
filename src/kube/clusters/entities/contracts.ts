import { getInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import {
  type ContributedEntity,
  type Entity,
  type EntityKind,
  entityApiVersion,
} from "#kube/entities/contracts.ts";
import { getKubeResourceName } from "#kube/kind-registry/display-names/contracts.ts";

/** The folder at the top that all sources of clusters list under: `{ apiVersion, kind: autoDiscoveredEntityKind }`. */
export const autoDiscoveredEntityKind = "AutoDiscovered";

/** A cluster: one context of one kubeconfig. Its `metadata.id` is the cluster id. */
export const kubernetesClusterContextKind = "KubernetesClusterContext";

/** The kind that the clusters in the tree are of, as entities name theirs. */
export const clusterEntityKind = {
  apiVersion: entityApiVersion,
  kind: kubernetesClusterContextKind,
} as const;

/** Clouds and spaces add fields of their own. */
export type ClusterContextSpec = {
  readonly contextName: string;
  readonly filePath: string;
  /**
   * Where the user has it in his cloud, such as "some-subscription/some-group". It tells clusters of one name
   * apart whose files mean nothing to him.
   */
  readonly origin?: string | undefined;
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

/** A page that clusters have by themselves. It shows while the cluster serves what is at its path. */
type StandardPage = {
  readonly id: string;
  readonly name: string;
  readonly path: string;
  /** For pages that are not the list of a kind. */
  readonly isAlwaysShown?: true;
};

type StandardGroup = {
  readonly groupId: string;
  readonly name: string;
  readonly pages: readonly StandardPage[];
};

const page = (
  path: string,
  name = getKubeResourceName(path),
  id = path.slice(path.lastIndexOf("/") + 1),
) => ({ id, name, path });

const pageOfItsOwn = (path: string, name?: string, id?: string) => ({
  ...page(path, name, id),
  isAlwaysShown: true as const,
});

export const clusterOverviewPath = "/overview";

export const applicationsPath = "/applications";

/** The pages that clusters have by themselves, in the order in which users see them. */
export const standardClusterPages: readonly (StandardPage | StandardGroup)[] = [
  pageOfItsOwn(clusterOverviewPath, "Overview", "cluster-overview"),
  pageOfItsOwn(applicationsPath, "Applications", "applications"),
  page("/api/nodes"),
  {
    groupId: workloadsGroupId,
    name: "Workloads",
    pages: [
      page("/api/pods"),
      page("/apis/apps/deployments"),
      page("/apis/apps/daemonsets"),
      page("/apis/apps/statefulsets"),
      page("/apis/apps/replicasets"),
      page("/api/replicationcontrollers"),
      page("/apis/batch/jobs"),
      page("/apis/batch/cronjobs"),
    ],
  },
  {
    groupId: configGroupId,
    name: "Config",
    pages: [
      page("/api/configmaps"),
      page("/api/secrets"),
      page("/api/resourcequotas"),
      page("/api/limitranges"),
      page("/apis/autoscaling/horizontalpodautoscalers"),
      page("/apis/autoscaling.k8s.io/verticalpodautoscalers"),
      page("/apis/policy/poddisruptionbudgets"),
      page("/apis/scheduling.k8s.io/priorityclasses"),
      page("/apis/node.k8s.io/runtimeclasses"),
      page("/apis/coordination.k8s.io/leases"),
      page("/apis/admissionregistration.k8s.io/mutatingwebhookconfigurations"),
      page("/apis/admissionregistration.k8s.io/validatingwebhookconfigurations"),
    ],
  },
  {
    groupId: networkGroupId,
    name: "Network",
    pages: [
      page("/api/services"),
      page("/apis/discovery.k8s.io/endpointslices"),
      page("/api/endpoints"),
      page("/apis/networking.k8s.io/ingresses"),
      page("/apis/networking.k8s.io/ingressclasses"),
      page("/apis/networking.k8s.io/networkpolicies"),
      pageOfItsOwn("/port-forwards", "Port Forwarding"),
    ],
  },
  {
    groupId: storageGroupId,
    name: "Storage",
    pages: [
      page("/api/persistentvolumeclaims"),
      page("/api/persistentvolumes"),
      page("/apis/storage.k8s.io/storageclasses"),
    ],
  },
  page("/api/namespaces"),
  page("/api/events"),
  {
    groupId: helmGroupId,
    name: "Helm",
    pages: [pageOfItsOwn("/helm/charts", "Charts"), pageOfItsOwn("/helm/releases", "Releases")],
  },
  {
    groupId: accessControlGroupId,
    name: "Access Control",
    pages: [
      page("/api/serviceaccounts"),
      page("/apis/rbac.authorization.k8s.io/clusterroles"),
      page("/apis/rbac.authorization.k8s.io/roles"),
      page("/apis/rbac.authorization.k8s.io/clusterrolebindings"),
      page("/apis/rbac.authorization.k8s.io/rolebindings"),
      page("/apis/policy/podsecuritypolicies"),
    ],
  },
  {
    groupId: securityCenterGroupId,
    name: "Security Center",
    pages: [
      pageOfItsOwn("/security-center/overview", "Overview", "security-overview"),
      pageOfItsOwn("/security-center/images", "Images", "security-images"),
      pageOfItsOwn("/security-center/resources", "Resources", "security-resources"),
      pageOfItsOwn("/security-center/roles", "Roles", "security-roles"),
    ],
  },
  {
    groupId: customResourcesGroupId,
    name: "Custom Resources",
    pages: [page("/apis/apiextensions.k8s.io/customresourcedefinitions", "Definitions")],
  },
];

/**
 * The children of a group of a cluster, made for each cluster id: one entity, or a list that changes. Groups
 * that are contributed so are filled in the same way.
 *
 *     injectionToken: childOfGroupWatcherInjectionToken.for(networkGroupId),
 */
export const childOfGroupWatcherInjectionToken = getInjectionToken<
  ContributedEntity | Reactive<readonly ContributedEntity[]>,
  string
>({ id: "child-of-group-watcher" });
