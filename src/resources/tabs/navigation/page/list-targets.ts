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
} from "../contracts.ts";

/** The lists of the built-in kinds, each as a place that users can come back to. */
export const listNavigationTargets = getInjectableBunch({
  pods: getKubeResourceListNavigationTargetBunch({
    kind: podsNavigationTargetKind,
    resourceKind: podKind,
  }),
  deployments: getKubeResourceListNavigationTargetBunch({
    kind: deploymentsNavigationTargetKind,
    resourceKind: deploymentKind,
  }),
  daemonSets: getKubeResourceListNavigationTargetBunch({
    kind: daemonSetsNavigationTargetKind,
    resourceKind: daemonSetKind,
  }),
  statefulSets: getKubeResourceListNavigationTargetBunch({
    kind: statefulSetsNavigationTargetKind,
    resourceKind: statefulSetKind,
  }),
  replicaSets: getKubeResourceListNavigationTargetBunch({
    kind: replicaSetsNavigationTargetKind,
    resourceKind: replicaSetKind,
  }),
  jobs: getKubeResourceListNavigationTargetBunch({
    kind: jobsNavigationTargetKind,
    resourceKind: jobKind,
  }),
  cronJobs: getKubeResourceListNavigationTargetBunch({
    kind: cronJobsNavigationTargetKind,
    resourceKind: cronJobKind,
  }),
  replicationControllers: getKubeResourceListNavigationTargetBunch({
    kind: replicationControllersNavigationTargetKind,
    resourceKind: replicationControllerKind,
  }),
  configMaps: getKubeResourceListNavigationTargetBunch({
    kind: configMapsNavigationTargetKind,
    resourceKind: configMapKind,
  }),
  secrets: getKubeResourceListNavigationTargetBunch({
    kind: secretsNavigationTargetKind,
    resourceKind: secretKind,
  }),
  persistentVolumes: getKubeResourceListNavigationTargetBunch({
    kind: persistentVolumesNavigationTargetKind,
    resourceKind: persistentVolumeKind,
  }),
  persistentVolumeClaims: getKubeResourceListNavigationTargetBunch({
    kind: persistentVolumeClaimsNavigationTargetKind,
    resourceKind: persistentVolumeClaimKind,
  }),
  storageClasses: getKubeResourceListNavigationTargetBunch({
    kind: storageClassesNavigationTargetKind,
    resourceKind: storageClassKind,
  }),
  services: getKubeResourceListNavigationTargetBunch({
    kind: servicesNavigationTargetKind,
    resourceKind: serviceKind,
  }),
  endpointSlices: getKubeResourceListNavigationTargetBunch({
    kind: endpointSlicesNavigationTargetKind,
    resourceKind: endpointSliceKind,
  }),
  endpoints: getKubeResourceListNavigationTargetBunch({
    kind: endpointsNavigationTargetKind,
    resourceKind: endpointsKind,
  }),
  ingresses: getKubeResourceListNavigationTargetBunch({
    kind: ingressesNavigationTargetKind,
    resourceKind: ingressKind,
  }),
  ingressClasses: getKubeResourceListNavigationTargetBunch({
    kind: ingressClassesNavigationTargetKind,
    resourceKind: ingressClassKind,
  }),
  networkPolicies: getKubeResourceListNavigationTargetBunch({
    kind: networkPoliciesNavigationTargetKind,
    resourceKind: networkPolicyKind,
  }),
  namespaces: getKubeResourceListNavigationTargetBunch({
    kind: namespacesNavigationTargetKind,
    resourceKind: namespaceKind,
  }),
  nodes: getKubeResourceListNavigationTargetBunch({
    kind: nodesNavigationTargetKind,
    resourceKind: nodeKind,
  }),
  serviceAccounts: getKubeResourceListNavigationTargetBunch({
    kind: serviceAccountsNavigationTargetKind,
    resourceKind: serviceAccountKind,
  }),
  roles: getKubeResourceListNavigationTargetBunch({
    kind: rolesNavigationTargetKind,
    resourceKind: roleKind,
  }),
  roleBindings: getKubeResourceListNavigationTargetBunch({
    kind: roleBindingsNavigationTargetKind,
    resourceKind: roleBindingKind,
  }),
  clusterRoles: getKubeResourceListNavigationTargetBunch({
    kind: clusterRolesNavigationTargetKind,
    resourceKind: clusterRoleKind,
  }),
  clusterRoleBindings: getKubeResourceListNavigationTargetBunch({
    kind: clusterRoleBindingsNavigationTargetKind,
    resourceKind: clusterRoleBindingKind,
  }),
  podDisruptionBudgets: getKubeResourceListNavigationTargetBunch({
    kind: podDisruptionBudgetsNavigationTargetKind,
    resourceKind: podDisruptionBudgetKind,
  }),
  priorityClasses: getKubeResourceListNavigationTargetBunch({
    kind: priorityClassesNavigationTargetKind,
    resourceKind: priorityClassKind,
  }),
  resourceQuotas: getKubeResourceListNavigationTargetBunch({
    kind: resourceQuotasNavigationTargetKind,
    resourceKind: resourceQuotaKind,
  }),
  limitRanges: getKubeResourceListNavigationTargetBunch({
    kind: limitRangesNavigationTargetKind,
    resourceKind: limitRangeKind,
  }),
  horizontalPodAutoscalers: getKubeResourceListNavigationTargetBunch({
    kind: horizontalPodAutoscalersNavigationTargetKind,
    resourceKind: horizontalPodAutoscalerKind,
  }),
  mutatingWebhookConfigurations: getKubeResourceListNavigationTargetBunch({
    kind: mutatingWebhookConfigurationsNavigationTargetKind,
    resourceKind: mutatingWebhookConfigurationKind,
  }),
  validatingWebhookConfigurations: getKubeResourceListNavigationTargetBunch({
    kind: validatingWebhookConfigurationsNavigationTargetKind,
    resourceKind: validatingWebhookConfigurationKind,
  }),
  leases: getKubeResourceListNavigationTargetBunch({
    kind: leasesNavigationTargetKind,
    resourceKind: leaseKind,
  }),
  runtimeClasses: getKubeResourceListNavigationTargetBunch({
    kind: runtimeClassesNavigationTargetKind,
    resourceKind: runtimeClassKind,
  }),
  customResourceDefinitions: getKubeResourceListNavigationTargetBunch({
    kind: customResourceDefinitionsNavigationTargetKind,
    resourceKind: customResourceDefinitionKind,
  }),
});
