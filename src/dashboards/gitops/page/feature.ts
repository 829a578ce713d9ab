import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import * as panelResizeHandle from "./panel-resize-handle.tsx";
import * as panels from "./panels.tsx";

/** The parts that the dashboards of Flux and Argo are made of. */
export const sectionedDashboardFeature = getFeature({
  id: "sectioned-dashboard",
  register: (di) => registerInjectablesFromModules(di, [panelResizeHandle, panels]),
  dependencies: [kubeObjectListLayoutFeature],
});
