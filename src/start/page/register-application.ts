import type { Container } from "#core/container/di.ts";
import { preventRegistrationOfNonProductionOverrides } from "#core/container/features/feature-flagged.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { blockInjectablesOfOtherWindows, type WindowKind } from "#core/container/window-only.ts";
import { parseSubWindowSearchParams } from "#shell/sub-windows/contracts.ts";
import { windowFeatures } from "./features.ts";
import { renderDiagnosticsInjectable } from "./render-diagnostics.ts";

/** A page is a sub-window's when its address says of which kind and id. */
export const windowOfThisPage = (search = location.search): WindowKind =>
  parseSubWindowSearchParams(search) ? "sub-window" : "application";

/** Fills the container of a window with all that a window of its kind is made of. */
export const registerOstrelApplication = (
  di: Container,
  windowKind: WindowKind = windowOfThisPage(),
): void => {
  preventRegistrationOfNonProductionOverrides(di);
  blockInjectablesOfOtherWindows(di, windowKind);
  registerFeature(di, ...windowFeatures);
  di.register(renderDiagnosticsInjectable);
  di.validate();
};
