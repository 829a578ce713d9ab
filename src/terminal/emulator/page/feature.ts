/*
 * Gathers what this folder adds to the container into one feature, together with the features it
 * builds on: logging, timers, platform values, preferences, themes, desktop operations and the
 * parts of the toolbar. Whoever registers it can then inject the emulator, its screen copies and
 * its toolbar.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { themeRendererFeature } from "#settings/themes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { searchInputToolbarFeature } from "#ui/components/search-bar/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import * as createEmulator from "./create-emulator.ts";
import * as createScreenCopy from "./create-screen-copy.ts";
import * as endedShell from "./ended-shell.tsx";
import * as look from "./look.ts";
import * as screens from "./screens.ts";
import * as stylesheet from "./stylesheet.ts";
import * as toolbar from "./toolbar.tsx";

/** Draws terminals. */
export const terminalEmulatorFeature = getFeature({
  id: "terminal-emulator",
  // A new module with injectables has to be added to this list. The widget module is not in it,
  // because it registers nothing and is imported by those who open a terminal.
  register: (di) =>
    registerInjectablesFromModules(di, [
      createEmulator,
      createScreenCopy,
      endedShell,
      look,
      screens,
      stylesheet,
      toolbar,
    ]),
  dependencies: [
    electronRendererFeature,
    loggerFeature,
    searchInputToolbarFeature,
    themeRendererFeature,
    timersFeature,
    toolbarFeature,
    userPreferencesFeature,
    varsFeature,
  ],
});
