/*
 * Declares, for each built-in Kubernetes kind it covers, how its list is opened in a tab. A kind
 * constant and a resource path go into `getShowKubeResourceTabBunch`, and the token found on the
 * resulting bunch is exported again under a name of its own, so that callers can depend on the
 * token without touching the bunch. The pairs are independent of each other and share no state, so
 * their order has no effect beyond each bunch having to stand before the token that is read from
 * it. Paths are written by hand, so kind and path have to be kept in step.
 */
import {
  clusterRoleBindingKind,
  clusterRoleKind,
  configMapKind,
  cronJobKind,
  customResourceDefinitionKind,
  daemonSetKind,
  deploymentKind,
  endpointSliceKind,
  endpointsKind,
  horizontalPodAutoscalerKind,
  ingressClassKind,
  ingressKind,
  jobKind,
  leaseKind,
  limitRangeKind,
  mutatingWebhookConfigurationKind,
  namespaceKind,
  networkPolicyKind,
  nodeKind,
  persistentVolumeClaimKind,
  persistentVolumeKind,
  podDisruptionBudgetKind,
  podKind,
  priorityClassKind,
  replicaSetKind,
  replicationControllerKind,
  resourceQuotaKind,
  roleBindingKind,
  roleKind,
  runtimeClassKind,
  secretKind,
  serviceAccountKind,
  serviceKind,
  statefulSetKind,
  storageClassKind,
  validatingWebhookConfigurationKind,
} from "#kube/kind-registry/contracts.ts";
import { getShowKubeResourceTabBunch } from "#resources/tabs/contracts.ts";

// Where the lists of the built-in kinds are: `di.inject(showPodsTabInjectionToken, clusterId)`

export const showPodsTabBunch = getShowKubeResourceTabBunch({
  kind: podKind,
  resource: "/api/pods",
});
/**
 * Pods belong to the core API group, which has no name: the path starts with `/api/` and the
 * plural follows at once. The token is read off the bunch when the module loads, so the bunch must
 * come first.
 */
export const showPodsTabInjectionToken = showPodsTabBunch.showTabInjectionToken;

/**
 * Kinds of a named group start with `/apis/`, then the group, then the plural: `apps` and
 * `deployments` give `/apis/apps/deployments`. There is no version segment, which a request to the
 * Kubernetes API would need between group and plural, so this string can't serve as a request URL
 * as it stands.
 */
export const showDeploymentsTabBunch = getShowKubeResourceTabBunch({
  kind: deploymentKind,
  resource: "/apis/apps/deployments",
});
export const showDeploymentsTabInjectionToken = showDeploymentsTabBunch.showTabInjectionToken;

export const showDaemonSetsTabBunch = getShowKubeResourceTabBunch({
  kind: daemonSetKind,
  resource: "/apis/apps/daemonsets",
});
export const showDaemonSetsTabInjectionToken = showDaemonSetsTabBunch.showTabInjectionToken;

export const showStatefulSetsTabBunch = getShowKubeResourceTabBunch({
  kind: statefulSetKind,
  resource: "/apis/apps/statefulsets",
});
export const showStatefulSetsTabInjectionToken = showStatefulSetsTabBunch.showTabInjectionToken;

/**
 * Replica sets share the group `apps` with deployments, daemon sets and stateful sets, so only the
 * last segment tells these four paths apart.
 */
export const showReplicaSetsTabBunch = getShowKubeResourceTabBunch({
  kind: replicaSetKind,
  resource: "/apis/apps/replicasets",
});
export const showReplicaSetsTabInjectionToken = showReplicaSetsTabBunch.showTabInjectionToken;

/**
 * Jobs and cron jobs are in the group `batch`, not in `apps` with the other workloads.
 */
export const showJobsTabBunch = getShowKubeResourceTabBunch({
  kind: jobKind,
  resource: "/apis/batch/jobs",
});
export const showJobsTabInjectionToken = showJobsTabBunch.showTabInjectionToken;

export const showCronJobsTabBunch = getShowKubeResourceTabBunch({
  kind: cronJobKind,
  resource: "/apis/batch/cronjobs",
});
export const showCronJobsTabInjectionToken = showCronJobsTabBunch.showTabInjectionToken;

/**
 * Unlike replica sets, replication controllers are in the core group, hence `/api/` without a
 * group name.
 */
export const showReplicationControllersTabBunch = getShowKubeResourceTabBunch({
  kind: replicationControllerKind,
  resource: "/api/replicationcontrollers",
});
export const showReplicationControllersTabInjectionToken =
  showReplicationControllersTabBunch.showTabInjectionToken;

export const showConfigMapsTabBunch = getShowKubeResourceTabBunch({
  kind: configMapKind,
  resource: "/api/configmaps",
});
export const showConfigMapsTabInjectionToken = showConfigMapsTabBunch.showTabInjectionToken;

export const showSecretsTabBunch = getShowKubeResourceTabBunch({
  kind: secretKind,
  resource: "/api/secrets",
});
export const showSecretsTabInjectionToken = showSecretsTabBunch.showTabInjectionToken;

/**
 * Persistent volumes belong to the whole cluster while claims belong to a namespace. The path
 * doesn't show this difference: both are in the core group and look alike.
 */
export const showPersistentVolumesTabBunch = getShowKubeResourceTabBunch({
  kind: persistentVolumeKind,
  resource: "/api/persistentvolumes",
});
export const showPersistentVolumesTabInjectionToken =
  showPersistentVolumesTabBunch.showTabInjectionToken;

export const showPersistentVolumeClaimsTabBunch = getShowKubeResourceTabBunch({
  kind: persistentVolumeClaimKind,
  resource: "/api/persistentvolumeclaims",
});
export const showPersistentVolumeClaimsTabInjectionToken =
  showPersistentVolumeClaimsTabBunch.showTabInjectionToken;

/**
 * Storage classes are not in the core group with the volumes. The group name has to be given in
 * full, with its `.k8s.io` suffix.
 */
export const showStorageClassesTabBunch = getShowKubeResourceTabBunch({
  kind: storageClassKind,
  resource: "/apis/storage.k8s.io/storageclasses",
});
export const showStorageClassesTabInjectionToken = showStorageClassesTabBunch.showTabInjectionToken;

export const showServicesTabBunch = getShowKubeResourceTabBunch({
  kind: serviceKind,
  resource: "/api/services",
});
export const showServicesTabInjectionToken = showServicesTabBunch.showTabInjectionToken;

/**
 * Endpoint slices and endpoints are separate resources in separate groups: slices are in
 * `discovery.k8s.io`, endpoints in the core group. Neither path can stand in for the other.
 */
export const showEndpointSlicesTabBunch = getShowKubeResourceTabBunch({
  kind: endpointSliceKind,
  resource: "/apis/discovery.k8s.io/endpointslices",
});
export const showEndpointSlicesTabInjectionToken = showEndpointSlicesTabBunch.showTabInjectionToken;

/**
 * The kind is a plural already, so nothing is added for the path: `endpoints`.
 */
export const showEndpointsTabBunch = getShowKubeResourceTabBunch({
  kind: endpointsKind,
  resource: "/api/endpoints",
});
export const showEndpointsTabInjectionToken = showEndpointsTabBunch.showTabInjectionToken;

/**
 * The last segment is the lower-case plural that Kubernetes uses, spelled out here and not derived
 * from the kind: `ingresses` with "es", and `networkpolicies` with "ies" further down.
 */
export const showIngressesTabBunch = getShowKubeResourceTabBunch({
  kind: ingressKind,
  resource: "/apis/networking.k8s.io/ingresses",
});
export const showIngressesTabInjectionToken = showIngressesTabBunch.showTabInjectionToken;

export const showIngressClassesTabBunch = getShowKubeResourceTabBunch({
  kind: ingressClassKind,
  resource: "/apis/networking.k8s.io/ingressclasses",
});
export const showIngressClassesTabInjectionToken = showIngressClassesTabBunch.showTabInjectionToken;

export const showNetworkPoliciesTabBunch = getShowKubeResourceTabBunch({
  kind: networkPolicyKind,
  resource: "/apis/networking.k8s.io/networkpolicies",
});
export const showNetworkPoliciesTabInjectionToken =
  showNetworkPoliciesTabBunch.showTabInjectionToken;

export const showNamespacesTabBunch = getShowKubeResourceTabBunch({
  kind: namespaceKind,
  resource: "/api/namespaces",
});
export const showNamespacesTabInjectionToken = showNamespacesTabBunch.showTabInjectionToken;

/**
 * Nodes are in the core group. The group `node.k8s.io` near the end of this list has runtime
 * classes, not nodes.
 */
export const showNodesTabBunch = getShowKubeResourceTabBunch({
  kind: nodeKind,
  resource: "/api/nodes",
});
export const showNodesTabInjectionToken = showNodesTabBunch.showTabInjectionToken;

export const showServiceAccountsTabBunch = getShowKubeResourceTabBunch({
  kind: serviceAccountKind,
  resource: "/api/serviceaccounts",
});
export const showServiceAccountsTabInjectionToken =
  showServiceAccountsTabBunch.showTabInjectionToken;

/**
 * The four RBAC kinds share one group. A role holds within a namespace and a cluster role across
 * the cluster, and only `roles` against `clusterroles` at the end of the path separates them.
 */
export const showRolesTabBunch = getShowKubeResourceTabBunch({
  kind: roleKind,
  resource: "/apis/rbac.authorization.k8s.io/roles",
});
export const showRolesTabInjectionToken = showRolesTabBunch.showTabInjectionToken;

export const showRoleBindingsTabBunch = getShowKubeResourceTabBunch({
  kind: roleBindingKind,
  resource: "/apis/rbac.authorization.k8s.io/rolebindings",
});
export const showRoleBindingsTabInjectionToken = showRoleBindingsTabBunch.showTabInjectionToken;

export const showClusterRolesTabBunch = getShowKubeResourceTabBunch({
  kind: clusterRoleKind,
  resource: "/apis/rbac.authorization.k8s.io/clusterroles",
});
export const showClusterRolesTabInjectionToken = showClusterRolesTabBunch.showTabInjectionToken;

/**
 * Easily confused with the entry for role bindings: kind and path both need the `cluster` prefix,
 * or the tab would pair one kind with the list of the other.
 */
export const showClusterRoleBindingsTabBunch = getShowKubeResourceTabBunch({
  kind: clusterRoleBindingKind,
  resource: "/apis/rbac.authorization.k8s.io/clusterrolebindings",
});
export const showClusterRoleBindingsTabInjectionToken =
  showClusterRoleBindingsTabBunch.showTabInjectionToken;

/**
 * This group is plain `policy`, without the `.k8s.io` suffix that many other named groups have.
 */
export const showPodDisruptionBudgetsTabBunch = getShowKubeResourceTabBunch({
  kind: podDisruptionBudgetKind,
  resource: "/apis/policy/poddisruptionbudgets",
});
export const showPodDisruptionBudgetsTabInjectionToken =
  showPodDisruptionBudgetsTabBunch.showTabInjectionToken;

export const showPriorityClassesTabBunch = getShowKubeResourceTabBunch({
  kind: priorityClassKind,
  resource: "/apis/scheduling.k8s.io/priorityclasses",
});
export const showPriorityClassesTabInjectionToken =
  showPriorityClassesTabBunch.showTabInjectionToken;

/**
 * Quotas and limit ranges are both core resources that belong to a namespace, so they have no
 * group segment although they serve as policies.
 */
export const showResourceQuotasTabBunch = getShowKubeResourceTabBunch({
  kind: resourceQuotaKind,
  resource: "/api/resourcequotas",
});
export const showResourceQuotasTabInjectionToken = showResourceQuotasTabBunch.showTabInjectionToken;

export const showLimitRangesTabBunch = getShowKubeResourceTabBunch({
  kind: limitRangeKind,
  resource: "/api/limitranges",
});
export const showLimitRangesTabInjectionToken = showLimitRangesTabBunch.showTabInjectionToken;

/**
 * `autoscaling` is another group without a suffix. The scaler is not in `apps`, although
 * deployments are typical targets of it.
 */
export const showHorizontalPodAutoscalersTabBunch = getShowKubeResourceTabBunch({
  kind: horizontalPodAutoscalerKind,
  resource: "/apis/autoscaling/horizontalpodautoscalers",
});
export const showHorizontalPodAutoscalersTabInjectionToken =
  showHorizontalPodAutoscalersTabBunch.showTabInjectionToken;

/**
 * The mutating and the validating configurations share a group and differ only in the first word
 * of the kind and of the plural. When one entry is copied from the other, both places have to
 * change.
 */
export const showMutatingWebhookConfigurationsTabBunch = getShowKubeResourceTabBunch({
  kind: mutatingWebhookConfigurationKind,
  resource: "/apis/admissionregistration.k8s.io/mutatingwebhookconfigurations",
});
export const showMutatingWebhookConfigurationsTabInjectionToken =
  showMutatingWebhookConfigurationsTabBunch.showTabInjectionToken;

export const showValidatingWebhookConfigurationsTabBunch = getShowKubeResourceTabBunch({
  kind: validatingWebhookConfigurationKind,
  resource: "/apis/admissionregistration.k8s.io/validatingwebhookconfigurations",
});
export const showValidatingWebhookConfigurationsTabInjectionToken =
  showValidatingWebhookConfigurationsTabBunch.showTabInjectionToken;

export const showLeasesTabBunch = getShowKubeResourceTabBunch({
  kind: leaseKind,
  resource: "/apis/coordination.k8s.io/leases",
});
export const showLeasesTabInjectionToken = showLeasesTabBunch.showTabInjectionToken;

export const showRuntimeClassesTabBunch = getShowKubeResourceTabBunch({
  kind: runtimeClassKind,
  resource: "/apis/node.k8s.io/runtimeclasses",
});
export const showRuntimeClassesTabInjectionToken = showRuntimeClassesTabBunch.showTabInjectionToken;

/**
 * Lists the definitions themselves, not the custom resources made from them: those are served
 * under the group that each definition names.
 */
export const showCustomResourceDefinitionsTabBunch = getShowKubeResourceTabBunch({
  kind: customResourceDefinitionKind,
  resource: "/apis/apiextensions.k8s.io/customresourcedefinitions",
});
export const showCustomResourceDefinitionsTabInjectionToken =
  showCustomResourceDefinitionsTabBunch.showTabInjectionToken;
