/*
 * Declares one table kind for each built-in list, plus one for custom resources. A kind pairs an
 * id with the type of the table's items, so that a column added to a table can be checked against
 * what its rows hold. Each id is the constant's name without its ending, in kebab case. The
 * resource types are imported as types only, so they bring no code of the kinds along at run time.
 */
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { Application } from "#kube/kinds/application/application.ts";
import type { ClusterRole } from "#kube/kinds/cluster-role/cluster-role.ts";
import type { ClusterRoleBinding } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import type { ConfigMap } from "#kube/kinds/config-map/config-map.ts";
import type { CronJob } from "#kube/kinds/cron-job/cron-job.ts";
import type { CustomResourceDefinition } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import type { DaemonSet } from "#kube/kinds/daemon-set/daemon-set.ts";
import type { Deployment } from "#kube/kinds/deployment/deployment.ts";
import type { EndpointSlice } from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import type { Endpoints } from "#kube/kinds/endpoints/endpoints.ts";
import type { KubeEvent } from "#kube/kinds/event/event.ts";
import type { HorizontalPodAutoscaler } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import type { Ingress } from "#kube/kinds/ingress/ingress.ts";
import type { IngressClass } from "#kube/kinds/ingress-class/ingress-class.ts";
import type { Job } from "#kube/kinds/job/job.ts";
import type { Lease } from "#kube/kinds/lease/lease.ts";
import type { LimitRange } from "#kube/kinds/limit-range/limit-range.ts";
import type { MutatingWebhookConfiguration } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import type { Namespace } from "#kube/kinds/namespace/namespace.ts";
import type { NetworkPolicy } from "#kube/kinds/network-policy/network-policy.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import type { PersistentVolume } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import type { PersistentVolumeClaim } from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { PodDisruptionBudget } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import type { PodSecurityPolicy } from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
import type { PriorityClass } from "#kube/kinds/priority-class/priority-class.ts";
import type { ReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import type { ReplicationController } from "#kube/kinds/replication-controller/replication-controller.ts";
import type { ResourceQuota } from "#kube/kinds/resource-quota/resource-quota.ts";
import type { Role } from "#kube/kinds/role/role.ts";
import type { RoleBinding } from "#kube/kinds/role-binding/role-binding.ts";
import type { RuntimeClass } from "#kube/kinds/runtime-class/runtime-class.ts";
import type { Secret } from "#kube/kinds/secret/secret.ts";
import type { Service } from "#kube/kinds/service/service.ts";
import type { ServiceAccount } from "#kube/kinds/service-account/service-account.ts";
import type { StatefulSet } from "#kube/kinds/stateful-set/stateful-set.ts";
import type { StorageClass } from "#kube/kinds/storage-class/storage-class.ts";
import type { ValidatingWebhookConfiguration } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import type { VerticalPodAutoscaler } from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The tables of the built-in lists, for those who add columns to them.

export const applicationsTableKind = getTableKind<Application>()("applications");
/**
 * The item type is given by hand in the first call and the id in the second. TypeScript can't take
 * one type argument by hand and infer another in the same call, and the split gets round that.
 */
export const clusterRoleBindingsTableKind =
  getTableKind<ClusterRoleBinding>()("cluster-role-bindings");
/**
 * Cluster roles hold for the whole cluster and have no namespace, so a column that reads one
 * belongs to the roles table instead.
 */
export const clusterRolesTableKind = getTableKind<ClusterRole>()("cluster-roles");
export const configMapsTableKind = getTableKind<ConfigMap>()("config-maps");
export const cronJobsTableKind = getTableKind<CronJob>()("cron-jobs");
/**
 * The rows are the definitions themselves. The objects created from them are rows of the custom
 * resources table, so a column about such an object goes there.
 */
export const customResourceDefinitionsTableKind = getTableKind<CustomResourceDefinition>()(
  "custom-resource-definitions",
);
/** Of whatever a cluster serves besides the built-in kinds. */
export const customResourcesTableKind = getTableKind<KubeObject>()("custom-resources");
export const daemonSetsTableKind = getTableKind<DaemonSet>()("daemon-sets");
export const deploymentsTableKind = getTableKind<Deployment>()("deployments");
/**
 * Not to be confused with the endpoints table: a service can have several slices, and each is a
 * row of its own here.
 */
export const endpointSlicesTableKind = getTableKind<EndpointSlice>()("endpoint-slices");
/**
 * The resource's own name is a plural already, so the item type and the id agree: one row is one
 * Endpoints object.
 */
export const endpointsTableKind = getTableKind<Endpoints>()("endpoints");
/**
 * The item type is KubeEvent, a name that can't be mixed up with the Event of the DOM.
 */
export const eventsTableKind = getTableKind<KubeEvent>()("events");
/**
 * Kept apart from the vertical autoscalers, whose spec and status have another shape. A column for
 * both has to be added to each table.
 */
export const horizontalPodAutoscalersTableKind = getTableKind<HorizontalPodAutoscaler>()(
  "horizontal-pod-autoscalers",
);
/**
 * Classes and ingresses are separate lists with similar ids, so take care which one a column is
 * meant for.
 */
export const ingressClassesTableKind = getTableKind<IngressClass>()("ingress-classes");
export const ingressesTableKind = getTableKind<Ingress>()("ingresses");
export const jobsTableKind = getTableKind<Job>()("jobs");
export const leasesTableKind = getTableKind<Lease>()("leases");
export const limitRangesTableKind = getTableKind<LimitRange>()("limit-ranges");
/**
 * The validating configurations have a table of their own, although both kinds describe webhooks
 * for admission.
 */
export const mutatingWebhookConfigurationsTableKind = getTableKind<MutatingWebhookConfiguration>()(
  "mutating-webhook-configurations",
);
export const namespacesTableKind = getTableKind<Namespace>()("namespaces");
export const networkPoliciesTableKind = getTableKind<NetworkPolicy>()("network-policies");
/**
 * Node is also a global type of the DOM. If the import were dropped, the name could still resolve,
 * but to the wrong type.
 */
export const nodesTableKind = getTableKind<Node>()("nodes");
/**
 * A claim is namespaced and asks for storage, while the volume that satisfies it belongs to the
 * cluster. Hence the two tables.
 */
export const persistentVolumeClaimsTableKind = getTableKind<PersistentVolumeClaim>()(
  "persistent-volume-claims",
);
export const persistentVolumesTableKind = getTableKind<PersistentVolume>()("persistent-volumes");
export const podDisruptionBudgetsTableKind =
  getTableKind<PodDisruptionBudget>()("pod-disruption-budgets");
/**
 * Newer Kubernetes releases no longer serve this kind, so rows can come only from older clusters.
 */
export const podSecurityPoliciesTableKind =
  getTableKind<PodSecurityPolicy>()("pod-security-policies");
export const podsTableKind = getTableKind<Pod>()("pods");
export const priorityClassesTableKind = getTableKind<PriorityClass>()("priority-classes");
/**
 * Replica sets and replication controllers are different resources with different selectors, so
 * neither table can stand in for the other.
 */
export const replicaSetsTableKind = getTableKind<ReplicaSet>()("replica-sets");
export const replicationControllersTableKind =
  getTableKind<ReplicationController>()("replication-controllers");
export const resourceQuotasTableKind = getTableKind<ResourceQuota>()("resource-quotas");
/**
 * Bindings within a namespace. Those for the whole cluster are rows of the cluster role bindings
 * table.
 */
export const roleBindingsTableKind = getTableKind<RoleBinding>()("role-bindings");
export const rolesTableKind = getTableKind<Role>()("roles");
export const runtimeClassesTableKind = getTableKind<RuntimeClass>()("runtime-classes");
/**
 * The rows are whole Secret objects, so a column here can reach their data and should show only
 * what is fit for a list.
 */
export const secretsTableKind = getTableKind<Secret>()("secrets");
export const serviceAccountsTableKind = getTableKind<ServiceAccount>()("service-accounts");
export const servicesTableKind = getTableKind<Service>()("services");
export const statefulSetsTableKind = getTableKind<StatefulSet>()("stateful-sets");
export const storageClassesTableKind = getTableKind<StorageClass>()("storage-classes");
export const validatingWebhookConfigurationsTableKind =
  getTableKind<ValidatingWebhookConfiguration>()("validating-webhook-configurations");
/**
 * The page of this kind exports a constant of the same name, taken from its list bunch. The import
 * path decides which of the two one gets.
 */
export const verticalPodAutoscalersTableKind = getTableKind<VerticalPodAutoscaler>()(
  "vertical-pod-autoscalers",
);
