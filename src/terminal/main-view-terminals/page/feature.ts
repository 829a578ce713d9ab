/*
 * Registers the user's own terminal, the command that opens it and the tabs that show terminals in
 * the main view. The dependencies cover the contracts these modules build on, among them the
 * persisted state in which open tabs are kept.
 */
import { commandPaletteFeature } from "#catalog/command-palette/page/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { terminalInGeneralRendererFeature } from "#terminal/general-terminals/page/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as ownTerminal from "./own-terminal.ts";
import * as terminalTabs from "./terminal-tabs.tsx";

/** Shows terminals in tabs of the main view. */
export const terminalForMainViewTabFeature = getFeature({
  id: "terminal-for-main-view-tab",
  // Whole modules are handed over, so what is not exported from them can't be registered.
  register: (di) => registerInjectablesFromModules(di, [ownTerminal, terminalTabs]),
  dependencies: [
    commandPaletteFeature,
    mainViewFeature,
    persistedStateFeature,
    terminalInGeneralRendererFeature,
    utilityFeature,
  ],
});
