/*
 * Gathers the list modules of the kinds and picks from their exports the bunches that are lists.
 * Each module is imported as a namespace object, so its exports can be walked without naming them.
 * The work is done once, when this module loads.
 */
import type { getKindList } from "#resources/lists/page/kind-list.tsx";
import { isKubeStoreItemListBunch } from "#resources/lists/page/kube-lists.ts";
import * as applicationList from "./application/application-list.ts";
import * as clusterRoleList from "./cluster-role/cluster-role-list.ts";
import * as clusterRoleBindingList from "./cluster-role-binding/cluster-role-binding-list.ts";
import * as configMapList from "./config-map/config-map-list.ts";
import * as cronJobList from "./cron-job/cron-job-list.ts";
import * as customResourceDefinitionList from "./custom-resource-definition/custom-resource-definition-list.tsx";
import * as daemonSetList from "./daemon-set/daemon-set-list.ts";
import * as deploymentList from "./deployment/deployment-list.tsx";
import * as endpointSliceList from "./endpoint-slice/endpoint-slice-list.ts";
import * as endpointsList from "./endpoints/endpoints-list.ts";
import * as eventList from "./event/event-list.tsx";
import * as horizontalPodAutoscalerList from "./horizontal-pod-autoscaler/horizontal-pod-autoscaler-list.ts";
import * as ingressList from "./ingress/ingress-list.ts";
import * as ingressClassList from "./ingress-class/ingress-class-list.ts";
import * as jobList from "./job/job-list.ts";
import * as leaseList from "./lease/lease-list.ts";
import * as limitRangeList from "./limit-range/limit-range-list.ts";
import * as mutatingWebhookConfigurationList from "./mutating-webhook-configuration/mutating-webhook-configuration-list.ts";
import * as namespaceList from "./namespace/namespace-list.ts";
import * as networkPolicyList from "./network-policy/network-policy-list.ts";
import * as nodeList from "./node/node-list.ts";
import * as persistentVolumeList from "./persistent-volume/persistent-volume-list.ts";
import * as persistentVolumeClaimList from "./persistent-volume-claim/persistent-volume-claim-list.ts";
import * as podList from "./pod/pod-list.tsx";
import * as podDisruptionBudgetList from "./pod-disruption-budget/pod-disruption-budget-list.ts";
import * as podSecurityPolicyList from "./pod-security-policy/pod-security-policy-list.ts";
import * as priorityClassList from "./priority-class/priority-class-list.ts";
import * as replicaSetList from "./replica-set/replica-set-list.ts";
import * as replicationControllerList from "./replication-controller/replication-controller-list.ts";
import * as resourceQuotaList from "./resource-quota/resource-quota-list.ts";
import * as roleList from "./role/role-list.ts";
import * as roleBindingList from "./role-binding/role-binding-list.ts";
import * as runtimeClassList from "./runtime-class/runtime-class-list.ts";
import * as secretList from "./secret/secret-list.ts";
import * as serviceList from "./service/service-list.ts";
import * as serviceAccountList from "./service-account/service-account-list.ts";
import * as statefulSetList from "./stateful-set/stateful-set-list.ts";
import * as storageClassList from "./storage-class/storage-class-list.ts";
import * as validatingWebhookConfigurationList from "./validating-webhook-configuration/validating-webhook-configuration-list.ts";
import * as verticalPodAutoscalerList from "./vertical-pod-autoscaler/vertical-pod-autoscaler-list.ts";

/**
 * A new kind needs both an import above and an entry here: kindLists is derived from this array
 * alone, so a module that is only imported adds no list. The order here is also the order of the
 * modules' lists in kindLists.
 */
export const listModules = [
  applicationList,
  clusterRoleBindingList,
  clusterRoleList,
  configMapList,
  cronJobList,
  customResourceDefinitionList,
  daemonSetList,
  deploymentList,
  endpointSliceList,
  endpointsList,
  eventList,
  horizontalPodAutoscalerList,
  ingressClassList,
  ingressList,
  jobList,
  leaseList,
  limitRangeList,
  mutatingWebhookConfigurationList,
  namespaceList,
  networkPolicyList,
  nodeList,
  persistentVolumeClaimList,
  persistentVolumeList,
  podDisruptionBudgetList,
  podList,
  podSecurityPolicyList,
  priorityClassList,
  replicaSetList,
  replicationControllerList,
  resourceQuotaList,
  roleBindingList,
  roleList,
  runtimeClassList,
  secretList,
  serviceAccountList,
  serviceList,
  statefulSetList,
  storageClassList,
  validatingWebhookConfigurationList,
  verticalPodAutoscalerList,
];

/**
 * Modules export table ids and column tokens next to their bunch, so all the export values are
 * flattened first and the type guard then keeps just the list bunches. The job module, for one,
 * puts in jobBunch, jobColumnInjectionToken and jobTableId. A bunch is found by what it is and not
 * by its export name, so it can be named freely, but one that isn't exported is missed, and one
 * exported under two names would come up twice. The values are typed as unknown because the
 * modules export different things, and the cast gives the survivors the common type that
 * getKindList returns.
 */
export const kindLists = listModules
  .flatMap((module): readonly unknown[] => Object.values(module))
  .filter(isKubeStoreItemListBunch) as ReturnType<typeof getKindList>[];
