/*
 * Declares one feature for each built-in kind, and one that gathers them all. Each kind gets
 * either the summary or the set of analyses, decided by which of two helpers declares it. A
 * feature attaches its entries and actions when it is registered, and depends on the feature that
 * holds the shared parts. A new kind needs its own declaration and a place in the gathering
 * feature at the end.
 */
import { kebabCase } from "es-toolkit";
import { getFeature } from "#core/container/features/feature.ts";
import { clusterRoleKindBunch } from "#kube/kinds/cluster-role/cluster-role.ts";
import { clusterRoleBindingKindBunch } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { configMapKindBunch } from "#kube/kinds/config-map/config-map.ts";
import { cronJobKindBunch } from "#kube/kinds/cron-job/cron-job.ts";
import { customResourceDefinitionKindBunch } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import { daemonSetKindBunch } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deploymentKindBunch } from "#kube/kinds/deployment/deployment.ts";
import { endpointsKindBunch } from "#kube/kinds/endpoints/endpoints.ts";
import { horizontalPodAutoscalerKindBunch } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { ingressKindBunch } from "#kube/kinds/ingress/ingress.ts";
import { ingressClassKindBunch } from "#kube/kinds/ingress-class/ingress-class.ts";
import { jobKindBunch } from "#kube/kinds/job/job.ts";
import { leaseKindBunch } from "#kube/kinds/lease/lease.ts";
import { limitRangeKindBunch } from "#kube/kinds/limit-range/limit-range.ts";
import { mutatingWebhookConfigurationKindBunch } from "#kube/kinds/mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { namespaceKindBunch } from "#kube/kinds/namespace/namespace.ts";
import { networkPolicyKindBunch } from "#kube/kinds/network-policy/network-policy.ts";
import { nodeKindBunch } from "#kube/kinds/node/node.ts";
import { persistentVolumeKindBunch } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { persistedVolumeClaimKindBunch } from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { podKindBunch } from "#kube/kinds/pod/pod.ts";
import { podDisruptionBudgetKindBunch } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { priorityClassKindBunch } from "#kube/kinds/priority-class/priority-class.ts";
import { replicaSetKindBunch } from "#kube/kinds/replica-set/replica-set.ts";
import { replicationControllerKindBunch } from "#kube/kinds/replication-controller/replication-controller.ts";
import { resourceQuotaKindBunch } from "#kube/kinds/resource-quota/resource-quota.ts";
import { roleKindBunch } from "#kube/kinds/role/role.ts";
import { roleBindingKindBunch } from "#kube/kinds/role-binding/role-binding.ts";
import { runtimeClassKindBunch } from "#kube/kinds/runtime-class/runtime-class.ts";
import { secretKindBunch } from "#kube/kinds/secret/secret.ts";
import { serviceKindBunch } from "#kube/kinds/service/service.ts";
import { serviceAccountKindBunch } from "#kube/kinds/service-account/service-account.ts";
import { statefulSetKindBunch } from "#kube/kinds/stateful-set/stateful-set.ts";
import { storageClassKindBunch } from "#kube/kinds/storage-class/storage-class.ts";
import { validatingWebhookConfigurationKindBunch } from "#kube/kinds/validating-webhook-configuration/validating-webhook-configuration.ts";
import { askOrvexFeature } from "./ask-orvex-feature.ts";
import { getAnalysisBunch, getSummaryBunch } from "./attach.ts";
import type { KindOfObjects } from "./menu-entries.ts";

// What users can ask their AI tool about the objects of each built-in kind

const getAbout =
  (getBunch: (declared: KindOfObjects) => ReturnType<typeof getSummaryBunch>) =>
  (plural: string, declared: KindOfObjects) =>
    getFeature({
      id: `ask-orvex-about-${kebabCase(plural)}`,
      // The bunch is made only when the feature is registered, so importing this module creates no
      // injectables.
      register: (di) => di.register(getBunch(declared)),
      dependencies: [askOrvexFeature],
    });

/**
 * For kinds whose objects run nothing themselves. With the summary as the one action attached
 * here, the toolbar button of the list runs it directly and has no menu to open.
 */
const about = getAbout(getSummaryBunch);
/**
 * For kinds that are Pods or lead to Pods, which is where logs and metrics come from. The objects
 * of these kinds get the four analyses and not the summary.
 */
const aboutWorkloads = getAbout(getAnalysisBunch);

/**
 * The plural serves only to make the id: "ClusterRoleBindings" becomes
 * "ask-orvex-about-cluster-role-bindings". It must be unique among the calls, and changing it
 * changes the id of the feature.
 */
export const askOrvexAboutClusterRoleBindingsFeature = about(
  "ClusterRoleBindings",
  clusterRoleBindingKindBunch,
);
export const askOrvexAboutClusterRolesFeature = about("ClusterRoles", clusterRoleKindBunch);
/**
 * What getContext writes about a ConfigMap is its kind, API version, name and namespace. Its data
 * is not part of that text.
 */
export const askOrvexAboutConfigMapsFeature = about("ConfigMaps", configMapKindBunch);
/**
 * A CronJob creates Jobs and these create Pods, so its logs and metrics are found two steps down.
 */
export const askOrvexAboutCronJobsFeature = aboutWorkloads("CronJobs", cronJobKindBunch);
/**
 * Concerns the definitions themselves. The custom resources that they define are other kinds and
 * get no entry from this.
 */
export const askOrvexAboutCustomResourceDefinitionsFeature = about(
  "CustomResourceDefinitions",
  customResourceDefinitionKindBunch,
);
export const askOrvexAboutDaemonSetsFeature = aboutWorkloads("DaemonSets", daemonSetKindBunch);
export const askOrvexAboutDeploymentsFeature = aboutWorkloads("Deployments", deploymentKindBunch);
/**
 * Kubernetes names this kind in the plural already, so the id ends in "endpoints" for kind and
 * plural alike.
 */
export const askOrvexAboutEndpointsFeature = about("Endpoints", endpointsKindBunch);
/**
 * An autoscaler changes the size of workloads but has no Pods of its own, hence the summary.
 */
export const askOrvexAboutHorizontalPodAutoscalersFeature = about(
  "HorizontalPodAutoscalers",
  horizontalPodAutoscalerKindBunch,
);
/**
 * The plural is written out because adding an "s" to the kind would not do: this one gives
 * "ask-orvex-about-ingress-classes".
 */
export const askOrvexAboutIngressClassesFeature = about("IngressClasses", ingressClassKindBunch);
export const askOrvexAboutIngressesFeature = about("Ingresses", ingressKindBunch);
export const askOrvexAboutJobsFeature = aboutWorkloads("Jobs", jobKindBunch);
export const askOrvexAboutLeasesFeature = about("Leases", leaseKindBunch);
export const askOrvexAboutLimitRangesFeature = about("LimitRanges", limitRangeKindBunch);
export const askOrvexAboutMutatingWebhookConfigurationsFeature = about(
  "MutatingWebhookConfigurations",
  mutatingWebhookConfigurationKindBunch,
);
/**
 * Namespaces belong to no namespace, so in the context their line ends after the name.
 */
export const askOrvexAboutNamespacesFeature = about("Namespaces", namespaceKindBunch);
export const askOrvexAboutNetworkPoliciesFeature = about("NetworkPolicies", networkPolicyKindBunch);
/**
 * Nodes have events and metrics too, yet they are offered the summary, as the choice of helper
 * alone decides.
 */
export const askOrvexAboutNodesFeature = about("Nodes", nodeKindBunch);
export const askOrvexAboutPersistentVolumeClaimsFeature = about(
  "PersistentVolumeClaims",
  persistedVolumeClaimKindBunch,
);
export const askOrvexAboutPersistentVolumesFeature = about(
  "PersistentVolumes",
  persistentVolumeKindBunch,
);
export const askOrvexAboutPodDisruptionBudgetsFeature = about(
  "PodDisruptionBudgets",
  podDisruptionBudgetKindBunch,
);
/**
 * Pods are the only kind here with containers that write logs themselves; the other workloads
 * reach theirs through the Pods that they own.
 */
export const askOrvexAboutPodsFeature = aboutWorkloads("Pods", podKindBunch);
export const askOrvexAboutPriorityClassesFeature = about("PriorityClasses", priorityClassKindBunch);
/**
 * A ReplicaSet is often owned by a Deployment. Both are attached, so users can ask at either
 * level.
 */
export const askOrvexAboutReplicaSetsFeature = aboutWorkloads("ReplicaSets", replicaSetKindBunch);
export const askOrvexAboutReplicationControllersFeature = aboutWorkloads(
  "ReplicationControllers",
  replicationControllerKindBunch,
);
export const askOrvexAboutResourceQuotasFeature = about("ResourceQuotas", resourceQuotaKindBunch);
/**
 * Separate from the ClusterRoleBindings above: these live in a namespace, which the context then
 * names.
 */
export const askOrvexAboutRoleBindingsFeature = about("RoleBindings", roleBindingKindBunch);
export const askOrvexAboutRolesFeature = about("Roles", roleKindBunch);
export const askOrvexAboutRuntimeClassesFeature = about("RuntimeClasses", runtimeClassKindBunch);
/**
 * As with ConfigMaps, the text from getContext identifies a Secret and holds none of its values.
 */
export const askOrvexAboutSecretsFeature = about("Secrets", secretKindBunch);
export const askOrvexAboutServiceAccountsFeature = about(
  "ServiceAccounts",
  serviceAccountKindBunch,
);
export const askOrvexAboutServicesFeature = about("Services", serviceKindBunch);
export const askOrvexAboutStatefulSetsFeature = aboutWorkloads(
  "StatefulSets",
  statefulSetKindBunch,
);
export const askOrvexAboutStorageClassesFeature = about("StorageClasses", storageClassKindBunch);
export const askOrvexAboutValidatingWebhookConfigurationsFeature = about(
  "ValidatingWebhookConfigurations",
  validatingWebhookConfigurationKindBunch,
);

/**
 * Lets other features depend on all built-in kinds by one name. A kind that is declared above but
 * not listed here is not brought in by this feature, and nothing in the types points that out.
 */
export const askOrvexConsumersFeature = getFeature({
  id: "ask-orvex-consumers",
  // Registers nothing of its own; the dependencies do the work.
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
