export { podsTableKind } from "#resources/kinds/page/pod/pod-list.tsx";
export {
  navigateToPodShellInjectionToken,
  type PodShellNavigationParams,
} from "#terminal/cluster-terminals/contracts.ts";
