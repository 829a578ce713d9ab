import { kebabCase } from "es-toolkit";
import { getFeature } from "#core/container/features/feature.ts";
import { clusterRoles } from "#kube/kinds/cluster-role/cluster-role.ts";
import { clusterRoleBindings } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { configMaps } from "#kube/kinds/config-map/config-map.ts";
import { cronJobs } from "#kube/kinds/cron-job/cron-job.ts";
import { customResourceDefinitions } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import { daemonSets } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deployments } from "#kube/kinds/deployment/deployment.ts";
import { endpoints } from "#kube/kinds/endpoints/endpoints.ts";
import { horizontalPodAutoscalers } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { ingresses } from "#kube/kinds/ingress/ingress.ts";
import { ingressClasses } from "#kube/kinds/ingress-class/ingress-class.ts";
import { jobs } from "#kube/kinds/job/job.ts";
import { leases } from "#kube/kinds/lease/lease.ts";
import { limitRanges } from "#kube/kinds/limit-range/limit-range.ts";
import { mutatingWebhookConfigurations } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { namespaces } from "#kube/kinds/namespace/namespace.ts";
import { networkPolicies } from "#kube/kinds/network-policy/network-policy.ts";
import { nodes } from "#kube/kinds/node/node.ts";
import { persistentVolumes } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { persistentVolumeClaims } from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { pods } from "#kube/kinds/pod/pod.ts";
import { podDisruptionBudgets } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { priorityClasses } from "#kube/kinds/priority-class/priority-class.ts";
import { replicaSets } from "#kube/kinds/replica-set/replica-set.ts";
import { replicationControllers } from "#kube/kinds/replication-controller/replication-controller.ts";
import { resourceQuotas } from "#kube/kinds/resource-quota/resource-quota.ts";
import { roles } from "#kube/kinds/role/role.ts";
import { roleBindings } from "#kube/kinds/role-binding/role-binding.ts";
import { runtimeClasses } from "#kube/kinds/runtime-class/runtime-class.ts";
import { secrets } from "#kube/kinds/secret/secret.ts";
import { services } from "#kube/kinds/service/service.ts";
import { serviceAccounts } from "#kube/kinds/service-account/service-account.ts";
import { statefulSets } from "#kube/kinds/stateful-set/stateful-set.ts";
import { storageClasses } from "#kube/kinds/storage-class/storage-class.ts";
import { validatingWebhookConfigurations } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import { askOrvexFeature } from "./ask-orvex-feature.ts";
import { getAnalysisBunch, getSummaryBunch } from "./attach.ts";
import type { KindOfObjects } from "./menu-entries.ts";

// What users can ask their AI tool about the objects of each built-in kind

const getAbout =
  (getBunch: (declared: KindOfObjects) => ReturnType<typeof getSummaryBunch>) =>
  (plural: string, declared: KindOfObjects) =>
    getFeature({
      id: `ask-orvex-about-${kebabCase(plural)}`,
      register: (di) => di.register(getBunch(declared)),
      dependencies: [askOrvexFeature],
    });

const about = getAbout(getSummaryBunch);
const aboutWorkloads = getAbout(getAnalysisBunch);

export const askOrvexAboutClusterRoleBindingsFeature = about(
  "ClusterRoleBindings",
  clusterRoleBindings,
);
export const askOrvexAboutClusterRolesFeature = about("ClusterRoles", clusterRoles);
export const askOrvexAboutConfigMapsFeature = about("ConfigMaps", configMaps);
export const askOrvexAboutCronJobsFeature = aboutWorkloads("CronJobs", cronJobs);
export const askOrvexAboutCustomResourceDefinitionsFeature = about(
  "CustomResourceDefinitions",
  customResourceDefinitions,
);
export const askOrvexAboutDaemonSetsFeature = aboutWorkloads("DaemonSets", daemonSets);
export const askOrvexAboutDeploymentsFeature = aboutWorkloads("Deployments", deployments);
export const askOrvexAboutEndpointsFeature = about("Endpoints", endpoints);
export const askOrvexAboutHorizontalPodAutoscalersFeature = about(
  "HorizontalPodAutoscalers",
  horizontalPodAutoscalers,
);
export const askOrvexAboutIngressClassesFeature = about("IngressClasses", ingressClasses);
export const askOrvexAboutIngressesFeature = about("Ingresses", ingresses);
export const askOrvexAboutJobsFeature = aboutWorkloads("Jobs", jobs);
export const askOrvexAboutLeasesFeature = about("Leases", leases);
export const askOrvexAboutLimitRangesFeature = about("LimitRanges", limitRanges);
export const askOrvexAboutMutatingWebhookConfigurationsFeature = about(
  "MutatingWebhookConfigurations",
  mutatingWebhookConfigurations,
);
export const askOrvexAboutNamespacesFeature = about("Namespaces", namespaces);
export const askOrvexAboutNetworkPoliciesFeature = about("NetworkPolicies", networkPolicies);
export const askOrvexAboutNodesFeature = about("Nodes", nodes);
export const askOrvexAboutPersistentVolumeClaimsFeature = about(
  "PersistentVolumeClaims",
  persistentVolumeClaims,
);
export const askOrvexAboutPersistentVolumesFeature = about("PersistentVolumes", persistentVolumes);
export const askOrvexAboutPodDisruptionBudgetsFeature = about(
  "PodDisruptionBudgets",
  podDisruptionBudgets,
);
export const askOrvexAboutPodsFeature = aboutWorkloads("Pods", pods);
export const askOrvexAboutPriorityClassesFeature = about("PriorityClasses", priorityClasses);
export const askOrvexAboutReplicaSetsFeature = aboutWorkloads("ReplicaSets", replicaSets);
export const askOrvexAboutReplicationControllersFeature = aboutWorkloads(
  "ReplicationControllers",
  replicationControllers,
);
export const askOrvexAboutResourceQuotasFeature = about("ResourceQuotas", resourceQuotas);
export const askOrvexAboutRoleBindingsFeature = about("RoleBindings", roleBindings);
export const askOrvexAboutRolesFeature = about("Roles", roles);
export const askOrvexAboutRuntimeClassesFeature = about("RuntimeClasses", runtimeClasses);
export const askOrvexAboutSecretsFeature = about("Secrets", secrets);
export const askOrvexAboutServiceAccountsFeature = about("ServiceAccounts", serviceAccounts);
export const askOrvexAboutServicesFeature = about("Services", services);
export const askOrvexAboutStatefulSetsFeature = aboutWorkloads("StatefulSets", statefulSets);
export const askOrvexAboutStorageClassesFeature = about("StorageClasses", storageClasses);
export const askOrvexAboutValidatingWebhookConfigurationsFeature = about(
  "ValidatingWebhookConfigurations",
  validatingWebhookConfigurations,
);

export const askOrvexConsumersFeature = getFeature({
  id: "ask-orvex-consumers",
  register: () => {},
  dependencies: [
    askOrvexAboutClusterRoleBindingsFeature,
    askOrvexAboutClusterRolesFeature,
    askOrvexAboutConfigMapsFeature,
    askOrvexAboutCronJobsFeature,
    askOrvexAboutCustomResourceDefinitionsFeature,
    askOrvexAboutDaemonSetsFeature,
    askOrvexAboutDeploymentsFeature,
    askOrvexAboutEndpointsFeature,
    askOrvexAboutHorizontalPodAutoscalersFeature,
    askOrvexAboutIngressClassesFeature,
    askOrvexAboutIngressesFeature,
    askOrvexAboutJobsFeature,
    askOrvexAboutLeasesFeature,
    askOrvexAboutLimitRangesFeature,
    askOrvexAboutMutatingWebhookConfigurationsFeature,
    askOrvexAboutNamespacesFeature,
    askOrvexAboutNetworkPoliciesFeature,
    askOrvexAboutNodesFeature,
    askOrvexAboutPersistentVolumeClaimsFeature,
    askOrvexAboutPersistentVolumesFeature,
    askOrvexAboutPodDisruptionBudgetsFeature,
    askOrvexAboutPodsFeature,
    askOrvexAboutPriorityClassesFeature,
    askOrvexAboutReplicaSetsFeature,
    askOrvexAboutReplicationControllersFeature,
    askOrvexAboutResourceQuotasFeature,
    askOrvexAboutRoleBindingsFeature,
    askOrvexAboutRolesFeature,
    askOrvexAboutRuntimeClassesFeature,
    askOrvexAboutSecretsFeature,
    askOrvexAboutServiceAccountsFeature,
    askOrvexAboutServicesFeature,
    askOrvexAboutStatefulSetsFeature,
    askOrvexAboutStorageClassesFeature,
    askOrvexAboutValidatingWebhookConfigurationsFeature,
  ],
});
