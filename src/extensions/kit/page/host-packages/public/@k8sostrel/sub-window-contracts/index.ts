export {
  applicationWindowOnly,
  subWindowOnly,
  windowOnlyTagsFor,
} from "#core/container/window-only.ts";
export {
  closeAnySubWindowInjectionToken,
  dismissSubWindowInjectionToken,
  hasSubWindowInjectionToken,
  hasSubWindowReactiveInjectionToken,
  isLoadingWhatSubWindowsRenderInjectionToken,
  isLoadingWhatSubWindowsRenderInjectionToken as isLoadingWhatSubWindowsRenderReactiveInjectionToken,
  type ListedSubWindow,
  nameSubWindowInjectionToken,
  raiseSubWindowInjectionToken,
  renameAnySubWindowInjectionToken,
  retitleSubWindowInjectionToken,
  type SubWindow,
  spawnSubWindowInjectionToken,
  subWindowsInjectionToken,
  subWindowsReactiveInjectionToken,
} from "#shell/sub-windows/contracts.ts";
export * from "#shell/sub-windows/kinds/contracts.ts";
export * from "#shell/sub-windows/kinds/declaring/contracts.ts";
