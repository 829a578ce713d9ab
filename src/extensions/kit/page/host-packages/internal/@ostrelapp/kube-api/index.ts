export * from "#kube/api/contracts.ts";
export * from "#kube/api/create-kube-object-class.ts";
export * from "#kube/api/documents.ts";
export * from "#kube/api/json-api.ts";
export * from "#kube/api/kube-api.ts";
export * from "#kube/api/kube-json-api.ts";
export * from "#kube/api/kube-object.ts";
export * from "#kube/api/kube-status.ts";
export { createKubeApiURL, parseKubeApi, toPatchHeader } from "#kube/api/paths.ts";
export {
  apiKubeDeleteInjectionToken,
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
  apiKubePostInjectionToken,
  createKubeApiForClusterInjectionToken,
  createKubeApiForConnectionInjectionToken,
  hostHeaderBaseForInternalApisInjectionToken,
  type KubeConnection,
  kubeJsonApiInjectionToken,
  ostrelProxyCertificateChannel,
  ostrelProxyCertificateInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
export * from "#kube/kind-registry/lookups/contracts.ts";
export * from "#kube/kinds/api-classes.ts";
export * from "#kube/kinds/application/application.ts";
export * from "#kube/kinds/application/application-store.ts";
export * from "#kube/kinds/application/network-dependencies.ts";
export * from "#kube/kinds/application/related-resources.ts";
export * from "#kube/kinds/cluster-role/cluster-role.ts";
export * from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
export * from "#kube/kinds/component-status/component-status.ts";
export * from "#kube/kinds/config-map/config-map.ts";
export * from "#kube/kinds/cron-job/cron-job.ts";
export * from "#kube/kinds/cron-job/cron-job-actions.ts";
export * from "#kube/kinds/custom-resource-definition/custom-resource-apis.ts";
export * from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
export * from "#kube/kinds/custom-resource-definition/definition-of-resource.ts";
export * from "#kube/kinds/daemon-set/daemon-set.ts";
export * from "#kube/kinds/deployment/deployment.ts";
export * from "#kube/kinds/deployment/deployment-child-pods.ts";
export * from "#kube/kinds/deployment/deployment-status.ts";
export * from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
export * from "#kube/kinds/endpoints/endpoints.ts";
export * from "#kube/kinds/event/event.ts";
export * from "#kube/kinds/event/events-for-object.ts";
export * from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
export * from "#kube/kinds/ingress/ingress.ts";
export * from "#kube/kinds/ingress-class/ingress-class.ts";
export * from "#kube/kinds/job/create-job.ts";
export * from "#kube/kinds/job/job.ts";
export * from "#kube/kinds/job/owned-jobs.ts";
export * from "#kube/kinds/lease/lease.ts";
export * from "#kube/kinds/limit-range/limit-range.ts";
export * from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
export * from "#kube/kinds/namespace/namespace.ts";
export * from "#kube/kinds/network-policy/network-policy.ts";
export * from "#kube/kinds/node/node.ts";
export * from "#kube/kinds/persistent-volume/persistent-volume.ts";
export * from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
export * from "#kube/kinds/pod/pod.ts";
export * from "#kube/kinds/pod/pod-actions.ts";
export * from "#kube/kinds/pod/pod-indexes.ts";
export * from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
export * from "#kube/kinds/pod-metrics/pod-metrics.ts";
export * from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
export * from "#kube/kinds/priority-class/priority-class.ts";
export * from "#kube/kinds/readers.ts";
export * from "#kube/kinds/replica-set/replica-set.ts";
export * from "#kube/kinds/replica-set/replica-sets-by-owner.ts";
export * from "#kube/kinds/replication-controller/replication-controller.ts";
export * from "#kube/kinds/resource-quota/resource-quota.ts";
export * from "#kube/kinds/role/role.ts";
export * from "#kube/kinds/role-binding/role-binding.ts";
export * from "#kube/kinds/runtime-class/runtime-class.ts";
export * from "#kube/kinds/secret/secret.ts";
export * from "#kube/kinds/self-subject-access-review/self-subject-access-review.ts";
export * from "#kube/kinds/self-subject-rules-review/self-subject-rules-review.ts";
export * from "#kube/kinds/service/service.ts";
export * from "#kube/kinds/service-account/secrets-of-account.ts";
export * from "#kube/kinds/service-account/service-account.ts";
export * from "#kube/kinds/stateful-set/stateful-set.ts";
export * from "#kube/kinds/storage-class/storage-class.ts";
export * from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
export * from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
export * from "#kube/resource-sources/contracts.ts";
export * from "#kube/stores/api-manager.ts";
export * from "#kube/stores/base-store.ts";
export * from "#kube/stores/contracts.ts";
export * from "#kube/stores/custom-resource-stores.ts";
export * from "#kube/stores/namespaced-store.ts";
export * from "#kube/stores/non-namespaced-store.ts";

// Extensions of older versions have two APIs for each kind, or inject them by other names. Ours have the verbs of both.

export { applicationApiInjectionToken as applicationApiLegacyInjectionToken } from "#kube/kinds/application/application-store.ts";
export { clusterRoleApiInjectionToken as clusterRoleApiInjectable } from "#kube/kinds/cluster-role/cluster-role.ts";
export { clusterRoleBindingApiInjectionToken as clusterRoleBindingApiInjectable } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
export { componentStatusApiInjectionToken as componentStatusApiInjectable } from "#kube/kinds/component-status/component-status.ts";
export { configMapApiInjectionToken as configMapApiInjectable } from "#kube/kinds/config-map/config-map.ts";
export { customResourceDefinitionApiInjectionToken as customResourceDefinitionApiInjectable } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
export { daemonSetApiInjectionToken as daemonSetApiLegacyInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
export { deploymentApiInjectionToken as deploymentApiLegacyTokenInjectable } from "#kube/kinds/deployment/deployment.ts";
export { endpointSliceApiInjectionToken as endpointSliceApiInjectable } from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
export { endpointsApiInjectionToken as endpointsApiInjectable } from "#kube/kinds/endpoints/endpoints.ts";
export { eventApiInjectionToken as kubeEventApiInjectable } from "#kube/kinds/event/event.ts";
export { horizontalPodAutoscalerApiInjectionToken as horizontalPodAutoscalerApiInjectable } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
export { ingressApiInjectionToken as ingressApiInjectable } from "#kube/kinds/ingress/ingress.ts";
export { ingressClassApiInjectionToken as ingressClassApiLegacyInjectionToken } from "#kube/kinds/ingress-class/ingress-class.ts";
export { jobApiInjectionToken as jobApiLegacyInjectionToken } from "#kube/kinds/job/job.ts";
export { leaseApiInjectionToken as leaseApiInjectable } from "#kube/kinds/lease/lease.ts";
export { limitRangeApiInjectionToken as limitRangeApiInjectable } from "#kube/kinds/limit-range/limit-range.ts";
export { mutatingWebhookConfigurationApiInjectionToken as mutatingWebhookConfigurationApiInjectable } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
export { namespaceApiInjectionToken as namespaceApiInjectable } from "#kube/kinds/namespace/namespace.ts";
export { networkPolicyApiInjectionToken as networkPolicyApiInjectable } from "#kube/kinds/network-policy/network-policy.ts";
export { nodeApiInjectionToken as legacyNodeApiInjectionToken } from "#kube/kinds/node/node.ts";
export { persistentVolumeClaimApiInjectionToken as persistentVolumeClaimApiLegacyInjectionToken } from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
export { podApiInjectionToken as podApiLegacyInjectionToken } from "#kube/kinds/pod/pod.ts";
export { podDisruptionBudgetApiInjectionToken as podDisruptionBudgetApiInjectable } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
export { podMetricsApiInjectionToken as podMetricsApiInjectable } from "#kube/kinds/pod-metrics/pod-metrics.ts";
export { podSecurityPolicyApiInjectionToken as podSecurityPolicyApiInjectable } from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
export { priorityClassApiInjectionToken as priorityClassApiInjectable } from "#kube/kinds/priority-class/priority-class.ts";
export { replicaSetApiInjectionToken as replicaSetApiLegacyInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
export { replicationControllerApiInjectionToken as replicationControllerApiLegacyInjectionToken } from "#kube/kinds/replication-controller/replication-controller.ts";
export { resourceQuotaApiInjectionToken as resourceQuotaApiInjectable } from "#kube/kinds/resource-quota/resource-quota.ts";
export { roleApiInjectionToken as roleApiInjectable } from "#kube/kinds/role/role.ts";
export { roleBindingApiInjectionToken as roleBindingApiInjectable } from "#kube/kinds/role-binding/role-binding.ts";
export { runtimeClassApiInjectionToken as runtimeClassApiInjectable } from "#kube/kinds/runtime-class/runtime-class.ts";
export { secretApiInjectionToken as secretApiLegacyInjectionToken } from "#kube/kinds/secret/secret.ts";
export { selfSubjectAccessReviewApiInjectionToken as selfSubjectAccessReviewApiInjectable } from "#kube/kinds/self-subject-access-review/self-subject-access-review.ts";
export { selfSubjectRulesReviewApiInjectionToken as selfSubjectRulesReviewApiInjectable } from "#kube/kinds/self-subject-rules-review/self-subject-rules-review.ts";
export { serviceApiInjectionToken as serviceApiLegacyInjectionToken } from "#kube/kinds/service/service.ts";
export { serviceAccountApiInjectionToken as serviceAccountApiLegacyInjectionToken } from "#kube/kinds/service-account/service-account.ts";
export { statefulSetApiInjectionToken as statefulSetApiLegacyInjectionToken } from "#kube/kinds/stateful-set/stateful-set.ts";
export { storageClassApiInjectionToken as storageClassApiInjectable } from "#kube/kinds/storage-class/storage-class.ts";
export { validatingWebhookConfigurationApiInjectionToken as validatingWebhookConfigurationApiInjectable } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
export { verticalPodAutoscalerApiInjectionToken as verticalPodAutoscalerApiInjectable } from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
