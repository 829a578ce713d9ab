export {
  type KubeResourceDetailsParams,
  kubeResourceDetailsPanelKind,
  navigateToKubeResourceDetailsInjectionToken,
  openKubeResourceDetailsPanelInjectionToken,
} from "#resources/details/contracts.ts";
export * from "#resources/details/panels/contracts.ts";
export * from "#resources/details/sections/contracts.ts";
