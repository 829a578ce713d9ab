/*
 * Registers the terminal fonts together with the steps that load them at startup. The two modules
 * belong together: the loader collects its fonts by the token that each font is registered on.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { applicationElectronRendererFeature } from "#core/processes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import * as fonts from "./fonts.ts";
import * as loadFonts from "./load-fonts.ts";

/** The fonts that users can choose for their terminals. */
export const terminalFontsFeature = getFeature({
  id: "terminal-fonts",
  register: (di) => registerInjectablesFromModules(di, [fonts, loadFonts]),
  dependencies: [
    applicationElectronRendererFeature,
    loggerFeature,
    userPreferencesFeature,
    utilityFeature,
  ],
});
