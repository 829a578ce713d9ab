import type { ReactNode } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import type { KubeResourceKind, KubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import { clusterIsConnected } from "#resources/tabs/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import {
  getNavigationTargetInjectableBunch,
  getNavigationTargetKind,
  type NavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// Takes users to the lists of kinds, and to the editors of objects

export type KubeResourceListOfKindNavigationParams = {
  readonly clusterId: string;
  /** Those that the user has selected stay, unless it is given. */
  readonly namespaces?: readonly string[] | "all" | undefined;
};

export type KubeResourceListNavigationParams = KubeResourceListOfKindNavigationParams & {
  readonly kind: KubeResourceKind;
};

/** Shows a list without connecting its cluster. Rejects for a kind that has none. */
export const showKubeResourceListInjectionToken =
  getServiceInjectionToken<(list: KubeResourceListNavigationParams) => Promise<void>>(
    "show-kube-resource-list",
  );

/** Whether the navigator, where the user may have drilled into something, shows a list. Of custom resources that is not known. */
export const kubeResourceListIsReachableInjectionToken = getServiceInjectionToken<
  (list: KubeResourceListNavigationParams) => Reactive<boolean>
>("kube-resource-list-is-reachable");

const getListNavigationBunch = <Params extends KubeResourceListOfKindNavigationParams>(
  kind: NavigationTargetKind<Params>,
  toList: (params: Params) => KubeResourceListNavigationParams,
) =>
  getNavigationTargetInjectableBunch({
    kind,
    preconditions: [
      // In a window of its own, the list itself says whether its cluster is connected.
      { ...clusterIsConnected, notAwaitedInWindowOfItsOwn: true },
    ],
    navigate: {
      consumptions: [showKubeResourceListInjectionToken],
      instantiate: (di) => () => (params) =>
        di.inject(showKubeResourceListInjectionToken)()(toList(params)),
    },
    isReachable: {
      consumptions: [kubeResourceListIsReachableInjectionToken],
      instantiate: (di) => () => (params) =>
        di.inject(kubeResourceListIsReachableInjectionToken)()(toList(params)),
    },
    describe: (params) => `${toList(params).kind} list`,
  });

/** Lets users navigate to the lists of a kind, under a kind of places of its own. */
export const getKubeResourceListNavigationTargetBunch = ({
  kind,
  resourceKind,
}: {
  readonly kind: NavigationTargetKind<KubeResourceListOfKindNavigationParams>;
  readonly resourceKind: KubeResourceKind;
}) => getListNavigationBunch(kind, (params) => ({ ...params, kind: resourceKind }));

/** The list of a kind that is known only while the application runs. */
export const kubeResourceListNavigationTargetKind =
  getNavigationTargetKind<KubeResourceListNavigationParams>()("kube-resource-list");
export const navigateToKubeResourceListInjectionToken = navigateToInjectionToken.for(
  kubeResourceListNavigationTargetKind,
);

export const kubeResourceListNavigation = getListNavigationBunch(
  kubeResourceListNavigationTargetKind,
  (params) => params,
);

const getListTarget = (name: string) =>
  getNavigationTargetKind<KubeResourceListOfKindNavigationParams>()(name);

export const podsNavigationTargetKind = getListTarget("pods");
export const navigateToPodsInjectionToken = navigateToInjectionToken.for(podsNavigationTargetKind);
export const deploymentsNavigationTargetKind = getListTarget("deployments");
export const navigateToDeploymentsInjectionToken = navigateToInjectionToken.for(
  deploymentsNavigationTargetKind,
);
export const daemonSetsNavigationTargetKind = getListTarget("daemonSets");
export const navigateToDaemonSetsInjectionToken = navigateToInjectionToken.for(
  daemonSetsNavigationTargetKind,
);
export const statefulSetsNavigationTargetKind = getListTarget("statefulSets");
export const navigateToStatefulSetsInjectionToken = navigateToInjectionToken.for(
  statefulSetsNavigationTargetKind,
);
export const replicaSetsNavigationTargetKind = getListTarget("replicaSets");
export const navigateToReplicaSetsInjectionToken = navigateToInjectionToken.for(
  replicaSetsNavigationTargetKind,
);
export const jobsNavigationTargetKind = getListTarget("jobs");
export const navigateToJobsInjectionToken = navigateToInjectionToken.for(jobsNavigationTargetKind);
export const cronJobsNavigationTargetKind = getListTarget("cronJobs");
export const navigateToCronJobsInjectionToken = navigateToInjectionToken.for(
  cronJobsNavigationTargetKind,
);
export const replicationControllersNavigationTargetKind = getListTarget("replicationControllers");
export const navigateToReplicationControllersInjectionToken = navigateToInjectionToken.for(
  replicationControllersNavigationTargetKind,
);
export const configMapsNavigationTargetKind = getListTarget("configMaps");
export const navigateToConfigMapsInjectionToken = navigateToInjectionToken.for(
  configMapsNavigationTargetKind,
);
export const secretsNavigationTargetKind = getListTarget("secrets");
export const navigateToSecretsInjectionToken = navigateToInjectionToken.for(
  secretsNavigationTargetKind,
);
export const persistentVolumesNavigationTargetKind = getListTarget("persistentVolumes");
export const navigateToPersistentVolumesInjectionToken = navigateToInjectionToken.for(
  persistentVolumesNavigationTargetKind,
);
export const persistentVolumeClaimsNavigationTargetKind = getListTarget("persistentVolumeClaims");
export const navigateToPersistentVolumeClaimsInjectionToken = navigateToInjectionToken.for(
  persistentVolumeClaimsNavigationTargetKind,
);
export const storageClassesNavigationTargetKind = getListTarget("storageClasses");
export const navigateToStorageClassesInjectionToken = navigateToInjectionToken.for(
  storageClassesNavigationTargetKind,
);
export const servicesNavigationTargetKind = getListTarget("services");
export const navigateToServicesInjectionToken = navigateToInjectionToken.for(
  servicesNavigationTargetKind,
);
export const endpointSlicesNavigationTargetKind = getListTarget("endpointSlices");
export const navigateToEndpointSlicesInjectionToken = navigateToInjectionToken.for(
  endpointSlicesNavigationTargetKind,
);
export const endpointsNavigationTargetKind = getListTarget("endpoints");
export const navigateToEndpointsInjectionToken = navigateToInjectionToken.for(
  endpointsNavigationTargetKind,
);
export const ingressesNavigationTargetKind = getListTarget("ingresses");
export const navigateToIngressesInjectionToken = navigateToInjectionToken.for(
  ingressesNavigationTargetKind,
);
export const ingressClassesNavigationTargetKind = getListTarget("ingressClasses");
export const navigateToIngressClassesInjectionToken = navigateToInjectionToken.for(
  ingressClassesNavigationTargetKind,
);
export const networkPoliciesNavigationTargetKind = getListTarget("networkPolicies");
export const navigateToNetworkPoliciesInjectionToken = navigateToInjectionToken.for(
  networkPoliciesNavigationTargetKind,
);
export const namespacesNavigationTargetKind = getListTarget("namespaces");
export const navigateToNamespacesInjectionToken = navigateToInjectionToken.for(
  namespacesNavigationTargetKind,
);
export const nodesNavigationTargetKind = getListTarget("nodes");
export const navigateToNodesInjectionToken =
  navigateToInjectionToken.for(nodesNavigationTargetKind);
export const serviceAccountsNavigationTargetKind = getListTarget("serviceAccounts");
export const navigateToServiceAccountsInjectionToken = navigateToInjectionToken.for(
  serviceAccountsNavigationTargetKind,
);
export const rolesNavigationTargetKind = getListTarget("roles");
export const navigateToRolesInjectionToken =
  navigateToInjectionToken.for(rolesNavigationTargetKind);
export const roleBindingsNavigationTargetKind = getListTarget("roleBindings");
export const navigateToRoleBindingsInjectionToken = navigateToInjectionToken.for(
  roleBindingsNavigationTargetKind,
);
export const clusterRolesNavigationTargetKind = getListTarget("clusterRoles");
export const navigateToClusterRolesInjectionToken = navigateToInjectionToken.for(
  clusterRolesNavigationTargetKind,
);
export const clusterRoleBindingsNavigationTargetKind = getListTarget("clusterRoleBindings");
export const navigateToClusterRoleBindingsInjectionToken = navigateToInjectionToken.for(
  clusterRoleBindingsNavigationTargetKind,
);
export const podDisruptionBudgetsNavigationTargetKind = getListTarget("podDisruptionBudgets");
export const navigateToPodDisruptionBudgetsInjectionToken = navigateToInjectionToken.for(
  podDisruptionBudgetsNavigationTargetKind,
);
export const priorityClassesNavigationTargetKind = getListTarget("priorityClasses");
export const navigateToPriorityClassesInjectionToken = navigateToInjectionToken.for(
  priorityClassesNavigationTargetKind,
);
export const resourceQuotasNavigationTargetKind = getListTarget("resourceQuotas");
export const navigateToResourceQuotasInjectionToken = navigateToInjectionToken.for(
  resourceQuotasNavigationTargetKind,
);
export const limitRangesNavigationTargetKind = getListTarget("limitRanges");
export const navigateToLimitRangesInjectionToken = navigateToInjectionToken.for(
  limitRangesNavigationTargetKind,
);
export const horizontalPodAutoscalersNavigationTargetKind = getListTarget(
  "horizontalPodAutoscalers",
);
export const navigateToHorizontalPodAutoscalersInjectionToken = navigateToInjectionToken.for(
  horizontalPodAutoscalersNavigationTargetKind,
);
export const mutatingWebhookConfigurationsNavigationTargetKind = getListTarget(
  "mutatingWebhookConfigurations",
);
export const navigateToMutatingWebhookConfigurationsInjectionToken = navigateToInjectionToken.for(
  mutatingWebhookConfigurationsNavigationTargetKind,
);
export const validatingWebhookConfigurationsNavigationTargetKind = getListTarget(
  "validatingWebhookConfigurations",
);
export const navigateToValidatingWebhookConfigurationsInjectionToken = navigateToInjectionToken.for(
  validatingWebhookConfigurationsNavigationTargetKind,
);
export const leasesNavigationTargetKind = getListTarget("leases");
export const navigateToLeasesInjectionToken = navigateToInjectionToken.for(
  leasesNavigationTargetKind,
);
export const runtimeClassesNavigationTargetKind = getListTarget("runtimeClasses");
export const navigateToRuntimeClassesInjectionToken = navigateToInjectionToken.for(
  runtimeClassesNavigationTargetKind,
);
export const customResourceDefinitionsNavigationTargetKind = getListTarget(
  "customResourceDefinitions",
);
export const navigateToCustomResourceDefinitionsInjectionToken = navigateToInjectionToken.for(
  customResourceDefinitionsNavigationTargetKind,
);

export type KubeResourceEditorNavigationParams = {
  readonly clusterId: string;
  readonly kind: KubeResourceKind;
  readonly apiVersion: KubernetesApiVersion;
  readonly ref: ResourceDescriptor;
};

export const kubeResourceEditorNavigationTargetKind =
  getNavigationTargetKind<KubeResourceEditorNavigationParams>()("kube-resource-editor");

/** Opens the YAML of an object in the dock of its cluster. */
export const navigateToKubeResourceEditorInjectionToken = navigateToInjectionToken.for(
  kubeResourceEditorNavigationTargetKind,
);

/** Leads to the list of a kind. A right-click offers what else can be done with that list. */
export const KubeResourceListLink = getInjectionTokenComponent2<
  KubeResourceListNavigationParams & { readonly children?: ReactNode }
>({ id: "kube-resource-list-link" })();

export const kubeResourceListLinkMenuKind = getDropDownMenuKind<KubeResourceListNavigationParams>()(
  "kube-resource-list-link-menu",
);
