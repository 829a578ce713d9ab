/*
 * Registers what the module of the status bar exports as one feature, which builds on error
 * boundaries and the layout of the window's root.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { rootLayoutFeature } from "#workspace/window-root/page/feature.ts";
import * as statusBar from "./status-bar.tsx";

export const statusBarFeature = getFeature({
  id: "status-bar-feature",
  register: (di) => registerInjectablesFromModules(di, [statusBar]),
  dependencies: [errorBoundaryFeature, rootLayoutFeature],
});
