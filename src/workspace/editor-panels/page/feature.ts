/*
 * Makes the panels and the tab for editing texts available to the container as one feature. The
 * two modules are handed over whole, so an injectable takes part by being exported from one of
 * them.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { dockViewFeature } from "#workspace/dock/page/feature.ts";
import * as editorPanels from "./editor-panels.tsx";
import * as editorTab from "./editor-tab.tsx";

/** The parts of tabs in which the user edits a text. */
export const editorFeature = getFeature({
  id: "editor",
  register: (di) => registerInjectablesFromModules(di, [editorPanels, editorTab]),
  dependencies: [dockViewFeature, loggerFeature, monacoEditorFeature, toolbarFeature],
});
