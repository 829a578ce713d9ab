/*
 * Registers what the area and the panel state provide to the container, and brings in the drawer,
 * error boundaries and main view that they build on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { drawerFeature } from "#ui/components/drawer/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as area from "./area.tsx";
import * as panels from "./panels.ts";

/** Panels beside the tabs of the main view. */
export const detailsPanelFeature = getFeature({
  id: "details-panel",
  // An injectable has to be exported from one of these modules to be found.
  register: (di) => registerInjectablesFromModules(di, [area, panels]),
  dependencies: [drawerFeature, errorBoundaryFeature, mainViewFeature],
});
