/*
 * Makes the terminal preferences available to a container by registering what the blocks module
 * exports, along with the features that its components and presenters inject from.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { themeRendererFeature } from "#settings/themes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { terminalFontsFeature } from "#terminal/fonts/page/feature.ts";
import { shellObstaclesFeature } from "#terminal/pseudo-terminals/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as blocks from "./blocks.tsx";

/** The page of the preferences about terminals. */
export const terminalPreferencesFeature = getFeature({
  id: "terminal-preferences",
  // Takes the whole module, so a new item in it needs an `export` to be registered, but no change
  // here.
  register: (di) => registerInjectablesFromModules(di, [blocks]),
  dependencies: [
    elementComponentFeature,
    shellObstaclesFeature,
    selectFeature,
    switchFeature,
    terminalFontsFeature,
    themeRendererFeature,
    userPreferencesFeature,
  ],
});
