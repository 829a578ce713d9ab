/*
 * Declares, for the built-in Kubernetes kinds, the tab that lists each kind and the navigation
 * target that leads back to it. Each declaration passes a kind, an API path and a target through
 * getList, which merges the bunch that shows the tab with a bunch for the place. The token
 * exported beside each bunch is the bunch's own showTabInjectionToken, so other code can open a
 * list without handling the bunch. Navigating to a place takes the path in contracts.ts: the
 * parameters get the fixed kind and go to showKubeResourceListInjectionToken.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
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
  type KubeResourceKind,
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
import type { NavigationTargetKind } from "#workspace/navigation/contracts.ts";
import {
  clusterRoleBindingsNavigationTargetKind,
  clusterRolesNavigationTargetKind,
  configMapsNavigationTargetKind,
  cronJobsNavigationTargetKind,
  customResourceDefinitionsNavigationTargetKind,
  daemonSetsNavigationTargetKind,
  deploymentsNavigationTargetKind,
  endpointSlicesNavigationTargetKind,
  endpointsNavigationTargetKind,
  getKubeResourceListNavigationTargetBunch,
  horizontalPodAutoscalersNavigationTargetKind,
  ingressClassesNavigationTargetKind,
  ingressesNavigationTargetKind,
  jobsNavigationTargetKind,
  type KubeResourceListOfKindNavigationParams,
  leasesNavigationTargetKind,
  limitRangesNavigationTargetKind,
  mutatingWebhookConfigurationsNavigationTargetKind,
  namespacesNavigationTargetKind,
  networkPoliciesNavigationTargetKind,
  nodesNavigationTargetKind,
  persistentVolumeClaimsNavigationTargetKind,
  persistentVolumesNavigationTargetKind,
  podDisruptionBudgetsNavigationTargetKind,
  podsNavigationTargetKind,
  priorityClassesNavigationTargetKind,
  replicaSetsNavigationTargetKind,
  replicationControllersNavigationTargetKind,
  resourceQuotasNavigationTargetKind,
  roleBindingsNavigationTargetKind,
  rolesNavigationTargetKind,
  runtimeClassesNavigationTargetKind,
  secretsNavigationTargetKind,
  serviceAccountsNavigationTargetKind,
  servicesNavigationTargetKind,
  statefulSetsNavigationTargetKind,
  storageClassesNavigationTargetKind,
  validatingWebhookConfigurationsNavigationTargetKind,
} from "./contracts.ts";

// Where the lists of the built-in kinds are: `di.inject(showPodsTabInjectionToken, clusterId)`

/** Shows a list in a tab, and makes it a place that users can come back to. */
const getList = ({
  kind,
  resource,
  target,
}: {
  /**
   * Used twice, for the tab and as the resourceKind of the place, so both stay on the same kind.
   */
  readonly kind: KubeResourceKind;
  /**
   * API group and plural name without a version, as in "/apis/apps/deployments"; the core group
   * has no group name, hence "/api/pods".
   */
  readonly resource: string;
  /**
   * Its parameters carry a cluster and optional namespaces but no kind, because the place adds the
   * kind itself. All targets share this type, so the compiler does not notice when a target is
   * paired with the wrong kind or path; the three values must be matched by hand.
   */
  readonly target: NavigationTargetKind<KubeResourceListOfKindNavigationParams>;
}) =>
  getInjectableBunch({
    ...getShowKubeResourceTabBunch({ kind, resource }),
    place: getKubeResourceListNavigationTargetBunch({ kind: target, resourceKind: kind }),
  });

/**
 * Navigating to podsNavigationTargetKind with { clusterId: "a" } becomes { clusterId: "a", kind:
 * podKind } before the list is shown. The editor navigation also looks up the list of podKind when
 * the kind of the edited object has no list of its own.
 */
export const showPodsTabBunch = getList({
  kind: podKind,
  resource: "/api/pods",
  target: podsNavigationTargetKind,
});
/**
 * The same token object that the bunch holds, not a second one, so injecting either reaches the
 * same tab.
 */
export const showPodsTabInjectionToken = showPodsTabBunch.showTabInjectionToken;

/**
 * Deployments, daemon sets, stateful sets and replica sets are in the "apps" group, so their paths
 * start with "/apis/apps" and not with "/api".
 */
export const showDeploymentsTabBunch = getList({
  kind: deploymentKind,
  resource: "/apis/apps/deployments",
  target: deploymentsNavigationTargetKind,
});
export const showDeploymentsTabInjectionToken = showDeploymentsTabBunch.showTabInjectionToken;

export const showDaemonSetsTabBunch = getList({
  kind: daemonSetKind,
  resource: "/apis/apps/daemonsets",
  target: daemonSetsNavigationTargetKind,
});
export const showDaemonSetsTabInjectionToken = showDaemonSetsTabBunch.showTabInjectionToken;

/**
 * The path uses the lower-case plural of the API, "statefulsets", while the kind constant stands
 * for the singular kind.
 */
export const showStatefulSetsTabBunch = getList({
  kind: statefulSetKind,
  resource: "/apis/apps/statefulsets",
  target: statefulSetsNavigationTargetKind,
});
export const showStatefulSetsTabInjectionToken = showStatefulSetsTabBunch.showTabInjectionToken;

/**
 * Not to be confused with replication controllers, the older kind, which have their own list under
 * the core path.
 */
export const showReplicaSetsTabBunch = getList({
  kind: replicaSetKind,
  resource: "/apis/apps/replicasets",
  target: replicaSetsNavigationTargetKind,
});
export const showReplicaSetsTabInjectionToken = showReplicaSetsTabBunch.showTabInjectionToken;

/**
 * Jobs and cron jobs share the "batch" group; only the last segment of the path tells the two
 * lists apart.
 */
export const showJobsTabBunch = getList({
  kind: jobKind,
  resource: "/apis/batch/jobs",
  target: jobsNavigationTargetKind,
});
export const showJobsTabInjectionToken = showJobsTabBunch.showTabInjectionToken;

export const showCronJobsTabBunch = getList({
  kind: cronJobKind,
  resource: "/apis/batch/cronjobs",
  target: cronJobsNavigationTargetKind,
});
export const showCronJobsTabInjectionToken = showCronJobsTabBunch.showTabInjectionToken;

/**
 * A core kind, so the path has no group, unlike that of the replica sets in "apps".
 */
export const showReplicationControllersTabBunch = getList({
  kind: replicationControllerKind,
  resource: "/api/replicationcontrollers",
  target: replicationControllersNavigationTargetKind,
});
export const showReplicationControllersTabInjectionToken =
  showReplicationControllersTabBunch.showTabInjectionToken;

/**
 * Config maps and secrets are namespaced core kinds, so the optional namespaces of the navigation
 * parameters are meaningful for them.
 */
export const showConfigMapsTabBunch = getList({
  kind: configMapKind,
  resource: "/api/configmaps",
  target: configMapsNavigationTargetKind,
});
export const showConfigMapsTabInjectionToken = showConfigMapsTabBunch.showTabInjectionToken;

export const showSecretsTabBunch = getList({
  kind: secretKind,
  resource: "/api/secrets",
  target: secretsNavigationTargetKind,
});
export const showSecretsTabInjectionToken = showSecretsTabBunch.showTabInjectionToken;

/**
 * Persistent volumes belong to the whole cluster and carry no namespace, while the claims on them
 * are namespaced. The two need separate lists even though both are in the core group.
 */
export const showPersistentVolumesTabBunch = getList({
  kind: persistentVolumeKind,
  resource: "/api/persistentvolumes",
  target: persistentVolumesNavigationTargetKind,
});
export const showPersistentVolumesTabInjectionToken =
  showPersistentVolumesTabBunch.showTabInjectionToken;

export const showPersistentVolumeClaimsTabBunch = getList({
  kind: persistentVolumeClaimKind,
  resource: "/api/persistentvolumeclaims",
  target: persistentVolumeClaimsNavigationTargetKind,
});
export const showPersistentVolumeClaimsTabInjectionToken =
  showPersistentVolumeClaimsTabBunch.showTabInjectionToken;

/**
 * Cluster-scoped like the volumes, but served from the "storage.k8s.io" group and not from the
 * core one.
 */
export const showStorageClassesTabBunch = getList({
  kind: storageClassKind,
  resource: "/apis/storage.k8s.io/storageclasses",
  target: storageClassesNavigationTargetKind,
});
export const showStorageClassesTabInjectionToken = showStorageClassesTabBunch.showTabInjectionToken;

export const showServicesTabBunch = getList({
  kind: serviceKind,
  resource: "/api/services",
  target: servicesNavigationTargetKind,
});
export const showServicesTabInjectionToken = showServicesTabBunch.showTabInjectionToken;

/**
 * Endpoint slices come from "discovery.k8s.io", while the older endpoints come from the core
 * group, so the two lists do not share a path prefix.
 */
export const showEndpointSlicesTabBunch = getList({
  kind: endpointSliceKind,
  resource: "/apis/discovery.k8s.io/endpointslices",
  target: endpointSlicesNavigationTargetKind,
});
export const showEndpointSlicesTabInjectionToken = showEndpointSlicesTabBunch.showTabInjectionToken;

/**
 * The kind is already plural in Kubernetes, so the kind and the last path segment differ only in
 * case here.
 */
export const showEndpointsTabBunch = getList({
  kind: endpointsKind,
  resource: "/api/endpoints",
  target: endpointsNavigationTargetKind,
});
export const showEndpointsTabInjectionToken = showEndpointsTabBunch.showTabInjectionToken;

/**
 * The plural is "ingresses", which shows why paths are written out in full: adding an "s" to the
 * kind would give a wrong one.
 */
export const showIngressesTabBunch = getList({
  kind: ingressKind,
  resource: "/apis/networking.k8s.io/ingresses",
  target: ingressesNavigationTargetKind,
});
export const showIngressesTabInjectionToken = showIngressesTabBunch.showTabInjectionToken;

/**
 * Shares its group with the ingresses, yet ingress classes are cluster-scoped and ingresses are
 * namespaced.
 */
export const showIngressClassesTabBunch = getList({
  kind: ingressClassKind,
  resource: "/apis/networking.k8s.io/ingressclasses",
  target: ingressClassesNavigationTargetKind,
});
export const showIngressClassesTabInjectionToken = showIngressClassesTabBunch.showTabInjectionToken;

/**
 * Another irregular plural, "networkpolicies", in the same group as the ingresses.
 */
export const showNetworkPoliciesTabBunch = getList({
  kind: networkPolicyKind,
  resource: "/apis/networking.k8s.io/networkpolicies",
  target: networkPoliciesNavigationTargetKind,
});
export const showNetworkPoliciesTabInjectionToken =
  showNetworkPoliciesTabBunch.showTabInjectionToken;

/**
 * This lists the namespace objects themselves, which are cluster-scoped; it is not the selection
 * of namespaces that narrows other lists.
 */
export const showNamespacesTabBunch = getList({
  kind: namespaceKind,
  resource: "/api/namespaces",
  target: namespacesNavigationTargetKind,
});
export const showNamespacesTabInjectionToken = showNamespacesTabBunch.showTabInjectionToken;

/**
 * Nodes are cluster-scoped core objects, so they have no namespace to be narrowed by.
 */
export const showNodesTabBunch = getList({
  kind: nodeKind,
  resource: "/api/nodes",
  target: nodesNavigationTargetKind,
});
export const showNodesTabInjectionToken = showNodesTabBunch.showTabInjectionToken;

/**
 * Service accounts are core objects, although the roles and bindings that refer to them are in the
 * RBAC group.
 */
export const showServiceAccountsTabBunch = getList({
  kind: serviceAccountKind,
  resource: "/api/serviceaccounts",
  target: serviceAccountsNavigationTargetKind,
});
export const showServiceAccountsTabInjectionToken =
  showServiceAccountsTabBunch.showTabInjectionToken;

/**
 * The four RBAC lists share one group. Roles and role bindings are namespaced, their cluster
 * variants are not, and each has its own kind, path and target.
 */
export const showRolesTabBunch = getList({
  kind: roleKind,
  resource: "/apis/rbac.authorization.k8s.io/roles",
  target: rolesNavigationTargetKind,
});
export const showRolesTabInjectionToken = showRolesTabBunch.showTabInjectionToken;

export const showRoleBindingsTabBunch = getList({
  kind: roleBindingKind,
  resource: "/apis/rbac.authorization.k8s.io/rolebindings",
  target: roleBindingsNavigationTargetKind,
});
export const showRoleBindingsTabInjectionToken = showRoleBindingsTabBunch.showTabInjectionToken;

/**
 * Differs from the roles above by the "cluster" prefix in all three values; changing only one of
 * them would make the tab and the place disagree.
 */
export const showClusterRolesTabBunch = getList({
  kind: clusterRoleKind,
  resource: "/apis/rbac.authorization.k8s.io/clusterroles",
  target: clusterRolesNavigationTargetKind,
});
export const showClusterRolesTabInjectionToken = showClusterRolesTabBunch.showTabInjectionToken;

export const showClusterRoleBindingsTabBunch = getList({
  kind: clusterRoleBindingKind,
  resource: "/apis/rbac.authorization.k8s.io/clusterrolebindings",
  target: clusterRoleBindingsNavigationTargetKind,
});
export const showClusterRoleBindingsTabInjectionToken =
  showClusterRoleBindingsTabBunch.showTabInjectionToken;

/**
 * The group is plain "policy", without the "k8s.io" suffix that many of the other groups have.
 */
export const showPodDisruptionBudgetsTabBunch = getList({
  kind: podDisruptionBudgetKind,
  resource: "/apis/policy/poddisruptionbudgets",
  target: podDisruptionBudgetsNavigationTargetKind,
});
export const showPodDisruptionBudgetsTabInjectionToken =
  showPodDisruptionBudgetsTabBunch.showTabInjectionToken;

/**
 * Cluster-scoped: pods refer to a priority class by name from whatever namespace they are in.
 */
export const showPriorityClassesTabBunch = getList({
  kind: priorityClassKind,
  resource: "/apis/scheduling.k8s.io/priorityclasses",
  target: priorityClassesNavigationTargetKind,
});
export const showPriorityClassesTabInjectionToken =
  showPriorityClassesTabBunch.showTabInjectionToken;

/**
 * Resource quotas and limit ranges are both namespaced core kinds, so neither path names a group.
 */
export const showResourceQuotasTabBunch = getList({
  kind: resourceQuotaKind,
  resource: "/api/resourcequotas",
  target: resourceQuotasNavigationTargetKind,
});
export const showResourceQuotasTabInjectionToken = showResourceQuotasTabBunch.showTabInjectionToken;

export const showLimitRangesTabBunch = getList({
  kind: limitRangeKind,
  resource: "/api/limitranges",
  target: limitRangesNavigationTargetKind,
});
export const showLimitRangesTabInjectionToken = showLimitRangesTabBunch.showTabInjectionToken;

/**
 * Kubernetes has served this kind in several versions of "autoscaling"; the path names none of
 * them, so it does not tie the list to one.
 */
export const showHorizontalPodAutoscalersTabBunch = getList({
  kind: horizontalPodAutoscalerKind,
  resource: "/apis/autoscaling/horizontalpodautoscalers",
  target: horizontalPodAutoscalersNavigationTargetKind,
});
export const showHorizontalPodAutoscalersTabInjectionToken =
  showHorizontalPodAutoscalersTabBunch.showTabInjectionToken;

/**
 * Mutating and validating configurations are separate cluster-scoped kinds in one group, so each
 * has a list of its own.
 */
export const showMutatingWebhookConfigurationsTabBunch = getList({
  kind: mutatingWebhookConfigurationKind,
  resource: "/apis/admissionregistration.k8s.io/mutatingwebhookconfigurations",
  target: mutatingWebhookConfigurationsNavigationTargetKind,
});
export const showMutatingWebhookConfigurationsTabInjectionToken =
  showMutatingWebhookConfigurationsTabBunch.showTabInjectionToken;

export const showValidatingWebhookConfigurationsTabBunch = getList({
  kind: validatingWebhookConfigurationKind,
  resource: "/apis/admissionregistration.k8s.io/validatingwebhookconfigurations",
  target: validatingWebhookConfigurationsNavigationTargetKind,
});
export const showValidatingWebhookConfigurationsTabInjectionToken =
  showValidatingWebhookConfigurationsTabBunch.showTabInjectionToken;

/**
 * Leases are namespaced objects of the "coordination.k8s.io" group.
 */
export const showLeasesTabBunch = getList({
  kind: leaseKind,
  resource: "/apis/coordination.k8s.io/leases",
  target: leasesNavigationTargetKind,
});
export const showLeasesTabInjectionToken = showLeasesTabBunch.showTabInjectionToken;

/**
 * The group "node.k8s.io" is unrelated to the path of the nodes, which are core objects under
 * "/api/nodes".
 */
export const showRuntimeClassesTabBunch = getList({
  kind: runtimeClassKind,
  resource: "/apis/node.k8s.io/runtimeclasses",
  target: runtimeClassesNavigationTargetKind,
});
export const showRuntimeClassesTabInjectionToken = showRuntimeClassesTabBunch.showTabInjectionToken;

/**
 * Lists the definitions, not the custom resources that they define. Those kinds are known only at
 * run time, which is what the general kubeResourceListNavigationTargetKind is for.
 */
export const showCustomResourceDefinitionsTabBunch = getList({
  kind: customResourceDefinitionKind,
  resource: "/apis/apiextensions.k8s.io/customresourcedefinitions",
  target: customResourceDefinitionsNavigationTargetKind,
});
export const showCustomResourceDefinitionsTabInjectionToken =
  showCustomResourceDefinitionsTabBunch.showTabInjectionToken;
