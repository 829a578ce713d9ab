export { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
export {
  closeAnySubWindowInjectionToken,
  type ListedSubWindow,
  renameAnySubWindowInjectionToken,
  retitleSubWindowInjectionToken,
  type SubWindow,
  subWindowsInjectionToken,
  subWindowsReactiveInjectionToken,
} from "#shell/sub-windows/contracts.ts";
export * from "#shell/sub-windows/kinds/contracts.ts";
export * from "#shell/sub-windows/kinds/declaring/contracts.ts";
