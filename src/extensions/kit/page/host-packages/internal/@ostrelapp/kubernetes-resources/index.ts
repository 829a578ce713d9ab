export { kubeResourceNameInjectionToken } from "#kube/kind-registry/display-names/contracts.ts";
export {
  PodList,
  podListColumnInjectionToken,
  podListCompetitionInjectionToken,
  podListScopeLifecycle,
  podTableId,
} from "#resources/kinds/page/pod/pod-list.tsx";
export * from "#resources/tabs/contracts.ts";
export * from "#resources/tabs/navigation/contracts.ts";
