/*
 * Registers the injectables of the two host modules as one feature, which brings the React
 * application and the renderer side of sub-windows along as its dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { reactApplicationFeature } from "#ui/layout/window/feature.ts";
import { subWindowRendererFeature } from "../feature.ts";
import * as page from "./page.ts";
import * as subWindow from "./sub-window.tsx";

/** What the page of a sub-window shows. */
export const subWindowHostFeature = getFeature({
  id: "sub-window-host",
  register: (di) => registerInjectablesFromModules(di, [page, subWindow]),
  dependencies: [reactApplicationFeature, subWindowRendererFeature],
});
