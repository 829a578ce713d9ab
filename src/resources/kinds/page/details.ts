import * as applicationDetails from "./application/application-details.tsx";
import * as clusterRoleDetails from "./cluster-role/cluster-role-details.tsx";
import * as clusterRoleBindingDetails from "./cluster-role-binding/cluster-role-binding-details.tsx";
import * as configMapDetails from "./config-map/config-map-details.tsx";
import * as cronJobDetails from "./cron-job/cron-job-details.tsx";
import * as customResourceDefinitionDetails from "./custom-resource-definition/custom-resource-definition-details.tsx";
import * as daemonSetDetails from "./daemon-set/daemon-set-details.tsx";
import * as deploymentDetails from "./deployment/deployment-details.tsx";
import * as endpointSliceDetails from "./endpoint-slice/endpoint-slice-details.tsx";
import * as endpointsDetails from "./endpoints/endpoints-details.tsx";
import * as eventDetails from "./event/event-details.tsx";
import * as horizontalPodAutoscalerDetails from "./horizontal-pod-autoscaler/horizontal-pod-autoscaler-details.tsx";
import * as ingressDetails from "./ingress/ingress-details.tsx";
import * as ingressClassDetails from "./ingress-class/ingress-class-details.tsx";
import * as jobDetails from "./job/job-details.tsx";
import * as leaseDetails from "./lease/lease-details.tsx";
import * as limitRangeDetails from "./limit-range/limit-range-details.tsx";
import * as mutatingWebhookConfigurationDetails from "./mutating-webhook-configuration/mutating-webhook-configuration-details.tsx";
import * as limitsOfNamespace from "./namespace/limits-of-namespace.tsx";
import * as namespaceDetails from "./namespace/namespace-details.tsx";
import * as networkPolicyDetails from "./network-policy/network-policy-details.tsx";
import * as nodeDetails from "./node/node-details.tsx";
import * as persistentVolumeDetails from "./persistent-volume/persistent-volume-details.tsx";
import * as persistentVolumeClaimDetails from "./persistent-volume-claim/persistent-volume-claim-details.tsx";
import * as podDetails from "./pod/pod-details.tsx";
import * as podDisruptionBudgetDetails from "./pod-disruption-budget/pod-disruption-budget-details.tsx";
import * as podSecurityPolicyDetails from "./pod-security-policy/pod-security-policy-details.tsx";
import * as priorityClassDetails from "./priority-class/priority-class-details.tsx";
import * as replicaSetDetails from "./replica-set/replica-set-details.tsx";
import * as replicationControllerDetails from "./replication-controller/replication-controller-details.tsx";
import * as resourceQuotaDetails from "./resource-quota/resource-quota-details.tsx";
import * as roleDetails from "./role/role-details.tsx";
import * as roleBindingDetails from "./role-binding/role-binding-details.tsx";
import * as runtimeClassDetails from "./runtime-class/runtime-class-details.tsx";
import * as secretDetails from "./secret/secret-details.tsx";
import * as behindService from "./service/behind-service.tsx";
import * as serviceDetails from "./service/service-details.tsx";
import * as serviceAccountDetails from "./service-account/service-account-details.tsx";
import * as statefulSetDetails from "./stateful-set/stateful-set-details.tsx";
import * as storageClassDetails from "./storage-class/storage-class-details.tsx";
import * as validatingWebhookConfigurationDetails from "./validating-webhook-configuration/validating-webhook-configuration-details.tsx";
import * as verticalPodAutoscalerDetails from "./vertical-pod-autoscaler/vertical-pod-autoscaler-details.tsx";

/** What the details of each kind show besides what all objects have. */
export const detailsModules = [
  applicationDetails,
  behindService,
  clusterRoleBindingDetails,
  clusterRoleDetails,
  configMapDetails,
  cronJobDetails,
  customResourceDefinitionDetails,
  daemonSetDetails,
  deploymentDetails,
  endpointSliceDetails,
  endpointsDetails,
  eventDetails,
  horizontalPodAutoscalerDetails,
  ingressClassDetails,
  ingressDetails,
  jobDetails,
  leaseDetails,
  limitRangeDetails,
  limitsOfNamespace,
  mutatingWebhookConfigurationDetails,
  namespaceDetails,
  networkPolicyDetails,
  nodeDetails,
  persistentVolumeClaimDetails,
  persistentVolumeDetails,
  podDetails,
  podDisruptionBudgetDetails,
  podSecurityPolicyDetails,
  priorityClassDetails,
  replicaSetDetails,
  replicationControllerDetails,
  resourceQuotaDetails,
  roleBindingDetails,
  roleDetails,
  runtimeClassDetails,
  secretDetails,
  serviceAccountDetails,
  serviceDetails,
  statefulSetDetails,
  storageClassDetails,
  validatingWebhookConfigurationDetails,
  verticalPodAutoscalerDetails,
];
