/*
 * Bundles what a sub-window shows with the shortcut that closes it, and names the features these
 * build on. The header bar is not listed, since it has no injectable and is imported by the
 * sub-window component directly.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { subWindowRendererFeature } from "#shell/sub-windows/page/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as closeShortcut from "./close-shortcut.ts";
import * as subWindow from "./sub-window.tsx";

/** The frame and content of a sub-window. */
export const subWindowHostFeature = getFeature({
  id: "sub-window-host",
  register: (di) => registerInjectablesFromModules(di, [closeShortcut, subWindow]),
  dependencies: [keyboardMouseShortcutsFeature, reactApplicationFeature, subWindowRendererFeature],
});
