export {
  clusterRolesNavigationTargetKind,
  navigateToClusterRolesInjectionToken,
} from "#resources/kinds/page/cluster-role/cluster-role.tsx";
export {
  clusterRoleBindingsNavigationTargetKind,
  navigateToClusterRoleBindingsInjectionToken,
} from "#resources/kinds/page/cluster-role-binding/cluster-role-binding.tsx";
export {
  configMapsNavigationTargetKind,
  navigateToConfigMapsInjectionToken,
} from "#resources/kinds/page/config-map/config-map.tsx";
export {
  cronJobsNavigationTargetKind,
  navigateToCronJobsInjectionToken,
} from "#resources/kinds/page/cron-job/cron-job-list.ts";
export {
  customResourceDefinitionsNavigationTargetKind,
  navigateToCustomResourceDefinitionsInjectionToken,
} from "#resources/kinds/page/custom-resource-definition/custom-resource-definition.tsx";
export {
  daemonSetsNavigationTargetKind,
  navigateToDaemonSetsInjectionToken,
} from "#resources/kinds/page/daemon-set/daemon-set.tsx";
export {
  deploymentsNavigationTargetKind,
  navigateToDeploymentsInjectionToken,
} from "#resources/kinds/page/deployment/deployment-list.tsx";
export {
  endpointSlicesNavigationTargetKind,
  navigateToEndpointSlicesInjectionToken,
} from "#resources/kinds/page/endpoint-slice/endpoint-slice-list.ts";
export {
  endpointsNavigationTargetKind,
  navigateToEndpointsInjectionToken,
} from "#resources/kinds/page/endpoints/endpoints.tsx";
export {
  horizontalPodAutoscalersNavigationTargetKind,
  navigateToHorizontalPodAutoscalersInjectionToken,
} from "#resources/kinds/page/horizontal-pod-autoscaler/horizontal-pod-autoscaler-list.ts";
export {
  ingressesNavigationTargetKind,
  navigateToIngressesInjectionToken,
} from "#resources/kinds/page/ingress/ingress.tsx";
export {
  ingressClassesNavigationTargetKind,
  navigateToIngressClassesInjectionToken,
} from "#resources/kinds/page/ingress-class/ingress-class.tsx";
export {
  jobsNavigationTargetKind,
  navigateToJobsInjectionToken,
} from "#resources/kinds/page/job/job.tsx";
export {
  leasesNavigationTargetKind,
  navigateToLeasesInjectionToken,
} from "#resources/kinds/page/lease/lease.tsx";
export {
  limitRangesNavigationTargetKind,
  navigateToLimitRangesInjectionToken,
} from "#resources/kinds/page/limit-range/limit-range.tsx";
export {
  mutatingWebhookConfigurationsNavigationTargetKind,
  navigateToMutatingWebhookConfigurationsInjectionToken,
} from "#resources/kinds/page/mutating-webhook-configuration/mutating-webhook-configuration.tsx";
export {
  namespacesNavigationTargetKind,
  navigateToNamespacesInjectionToken,
} from "#resources/kinds/page/namespace/namespace.tsx";
export {
  navigateToNetworkPoliciesInjectionToken,
  networkPoliciesNavigationTargetKind,
} from "#resources/kinds/page/network-policy/network-policy-list.ts";
export {
  navigateToNodesInjectionToken,
  nodesNavigationTargetKind,
} from "#resources/kinds/page/node/node.tsx";
export {
  navigateToPersistentVolumesInjectionToken,
  persistentVolumesNavigationTargetKind,
} from "#resources/kinds/page/persistent-volume/persistent-volume-list.ts";
export {
  navigateToPersistentVolumeClaimsInjectionToken,
  persistentVolumeClaimsNavigationTargetKind,
} from "#resources/kinds/page/persistent-volume-claim/persistent-volume-claim.tsx";
export {
  navigateToPodsInjectionToken,
  podsNavigationTargetKind,
} from "#resources/kinds/page/pod/pod-list.tsx";
export {
  navigateToPodDisruptionBudgetsInjectionToken,
  podDisruptionBudgetsNavigationTargetKind,
} from "#resources/kinds/page/pod-disruption-budget/pod-disruption-budget.tsx";
export {
  navigateToPriorityClassesInjectionToken,
  priorityClassesNavigationTargetKind,
} from "#resources/kinds/page/priority-class/priority-class.tsx";
export {
  navigateToReplicaSetsInjectionToken,
  replicaSetsNavigationTargetKind,
} from "#resources/kinds/page/replica-set/replica-set.tsx";
export {
  navigateToReplicationControllersInjectionToken,
  replicationControllersNavigationTargetKind,
} from "#resources/kinds/page/replication-controller/replication-controller.tsx";
export {
  navigateToResourceQuotasInjectionToken,
  resourceQuotasNavigationTargetKind,
} from "#resources/kinds/page/resource-quota/resource-quota.tsx";
export {
  navigateToRolesInjectionToken,
  rolesNavigationTargetKind,
} from "#resources/kinds/page/role/role.tsx";
export {
  navigateToRoleBindingsInjectionToken,
  roleBindingsNavigationTargetKind,
} from "#resources/kinds/page/role-binding/role-binding.tsx";
export {
  navigateToRuntimeClassesInjectionToken,
  runtimeClassesNavigationTargetKind,
} from "#resources/kinds/page/runtime-class/runtime-class.tsx";
export {
  navigateToSecretsInjectionToken,
  secretsNavigationTargetKind,
} from "#resources/kinds/page/secret/secret.tsx";
export {
  navigateToServicesInjectionToken,
  servicesNavigationTargetKind,
} from "#resources/kinds/page/service/service-list.ts";
export {
  navigateToServiceAccountsInjectionToken,
  serviceAccountsNavigationTargetKind,
} from "#resources/kinds/page/service-account/service-account.tsx";
export {
  navigateToStatefulSetsInjectionToken,
  statefulSetsNavigationTargetKind,
} from "#resources/kinds/page/stateful-set/stateful-set.tsx";
export {
  navigateToStorageClassesInjectionToken,
  storageClassesNavigationTargetKind,
} from "#resources/kinds/page/storage-class/storage-class-list.ts";
export {
  navigateToValidatingWebhookConfigurationsInjectionToken,
  validatingWebhookConfigurationsNavigationTargetKind,
} from "#resources/kinds/page/validating-webhook-configuration/validating-webhook-configuration.tsx";
export * from "#resources/tabs/navigation/contracts.ts";
