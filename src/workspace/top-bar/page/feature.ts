/*
 * Declares two features, one for the bar itself and one for the window buttons and menu button
 * within it, so that the bar can be registered without them.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { windowZoomFeature } from "#shell/windows/page/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { rootLayoutFeature } from "#workspace/window-root/page/feature.ts";
import * as topBar from "./top-bar.tsx";
import * as windowControls from "./window-controls.tsx";

export const topBarFeature = getFeature({
  id: "top-bar",
  register: (di) => registerInjectablesFromModules(di, [topBar]),
  dependencies: [
    elementComponentFeature,
    errorBoundaryFeature,
    rootLayoutFeature,
    varsFeature,
    windowZoomFeature,
  ],
});

/**
 * Depends on the bar's feature because its items are contributed to the bar's two sides, and on
 * messaging because its buttons act by sending messages.
 */
export const windowControlsRendererFeature = getFeature({
  id: "window-controls-renderer-feature",
  register: (di) => registerInjectablesFromModules(di, [windowControls]),
  dependencies: [iconFeature, messagingFeature, topBarFeature, varsFeature],
});
