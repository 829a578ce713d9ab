import { getFeature } from "#core/container/features/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { applications } from "./application/application-store.ts";
import { networkOfNamespace } from "./application/network-dependencies.ts";
import { relatedResources } from "./application/related-resources.ts";
import { clusterRoles } from "./cluster-role/cluster-role.ts";
import { clusterRoleBindings } from "./cluster-role-binding/cluster-role-binding.ts";
import { configMaps } from "./config-map/config-map.ts";
import { cronJobs } from "./cron-job/cron-job.ts";
import { resumingOfCronJob, suspendingOfCronJob } from "./cron-job/cron-job-actions.ts";
import { customResourceDefinitions } from "./custom-resource-definition/custom-resource-definition.ts";
import { daemonSets } from "./daemon-set/daemon-set.ts";
import { deployments } from "./deployment/deployment.ts";
import { deploymentChildPods } from "./deployment/deployment-child-pods.ts";
import { endpointSlices } from "./endpoint-slice/endpoint-slice.ts";
import { endpoints } from "./endpoints/endpoints.ts";
import { events } from "./event/event.ts";
import { eventsForObject } from "./event/events-for-object.ts";
import { horizontalPodAutoscalers } from "./horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { ingresses } from "./ingress/ingress.ts";
import {
  ingressClasses,
  listingOfIngressClasses,
  settingOfDefaultIngressClass,
  unsettingOfDefaultIngressClass,
} from "./ingress-class/ingress-class.ts";
import { creatingOfJob } from "./job/create-job.ts";
import { jobs } from "./job/job.ts";
import { activeOwnedJobs, ownedJobs, podsOwnedByOwnedJobs } from "./job/owned-jobs.ts";
import { leases } from "./lease/lease.ts";
import { limitRanges } from "./limit-range/limit-range.ts";
import { mutatingWebhookConfigurations } from "./mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { namespaces } from "./namespace/namespace.ts";
import { networkPolicies } from "./network-policy/network-policy.ts";
import { nodes } from "./node/node.ts";
import { persistentVolumes } from "./persistent-volume/persistent-volume.ts";
import { persistentVolumeClaims } from "./persistent-volume-claim/persistent-volume-claim.ts";
import { pods } from "./pod/pod.ts";
import { evictionOfPod, requestOfPodLogs } from "./pod/pod-actions.ts";
import {
  podsByNode,
  podsByOwnerId,
  podsByPriorityClass,
  podsInNamespace,
} from "./pod/pod-indexes.ts";
import { podDisruptionBudgets } from "./pod-disruption-budget/pod-disruption-budget.ts";
import { podMetrics } from "./pod-metrics/pod-metrics.ts";
import { podSecurityPolicies } from "./pod-security-policy/pod-security-policy.ts";
import { priorityClasses } from "./priority-class/priority-class.ts";
import { replicaSets } from "./replica-set/replica-set.ts";
import { replicaSetsByOwnerId } from "./replica-set/replica-sets-by-owner.ts";
import { replicationControllers } from "./replication-controller/replication-controller.ts";
import { resourceQuotas } from "./resource-quota/resource-quota.ts";
import { roles } from "./role/role.ts";
import { roleBindings } from "./role-binding/role-binding.ts";
import { runtimeClasses } from "./runtime-class/runtime-class.ts";
import { secrets } from "./secret/secret.ts";
import { selfSubjectAccessReviews } from "./self-subject-access-review/self-subject-access-review.ts";
import { selfSubjectRulesReviews } from "./self-subject-rules-review/self-subject-rules-review.ts";
import { services } from "./service/service.ts";
import { serviceAccounts } from "./service-account/service-account.ts";
import { statefulSets } from "./stateful-set/stateful-set.ts";
import { storageClasses } from "./storage-class/storage-class.ts";
import { validatingWebhookConfigurations } from "./validating-webhook-configuration/validating-webhook-configuration.ts";
import { verticalPodAutoscalers } from "./vertical-pod-autoscaler/vertical-pod-autoscaler.ts";

/** The built-in kinds of Kubernetes: what their objects tell, their APIs and stores, and what can be done. */
export const kubeKindsFeature = getFeature({
  id: "kube-kinds",
  register: (di) =>
    di.register(
      applications,
      networkOfNamespace,
      relatedResources,
      clusterRoleBindings,
      clusterRoles,
      configMaps,
      resumingOfCronJob,
      suspendingOfCronJob,
      cronJobs,
      customResourceDefinitions,
      daemonSets,
      deploymentChildPods,
      deployments,
      endpointSlices,
      endpoints,
      events,
      eventsForObject,
      horizontalPodAutoscalers,
      ingressClasses,
      listingOfIngressClasses,
      settingOfDefaultIngressClass,
      unsettingOfDefaultIngressClass,
      ingresses,
      creatingOfJob,
      jobs,
      activeOwnedJobs,
      ownedJobs,
      podsOwnedByOwnedJobs,
      leases,
      limitRanges,
      mutatingWebhookConfigurations,
      namespaces,
      networkPolicies,
      nodes,
      persistentVolumeClaims,
      persistentVolumes,
      podDisruptionBudgets,
      podMetrics,
      podSecurityPolicies,
      evictionOfPod,
      requestOfPodLogs,
      podsByNode,
      podsByOwnerId,
      podsByPriorityClass,
      podsInNamespace,
      pods,
      priorityClasses,
      replicaSets,
      replicaSetsByOwnerId,
      replicationControllers,
      resourceQuotas,
      roleBindings,
      roles,
      runtimeClasses,
      secrets,
      selfSubjectAccessReviews,
      selfSubjectRulesReviews,
      serviceAccounts,
      services,
      statefulSets,
      storageClasses,
      validatingWebhookConfigurations,
      verticalPodAutoscalers,
    ),
  dependencies: [kubeObjectStoreFeature],
});
