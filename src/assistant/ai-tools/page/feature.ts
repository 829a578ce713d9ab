/*
 * Gathers the modules of the AI tools in one feature, together with the features that they inject
 * from, such as stored state, child processes and the user's shell. Modules are handed over as
 * whole namespaces, so an injectable takes part by being exported from one of them.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { userShellFeature } from "#settings/login-shell/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { cliFeatureForRenderer } from "#storage/child-processes/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as declaredTools from "./declared-tools.tsx";
import * as detection from "./detection.ts";
import * as externalTerminal from "./external-terminal.ts";
import * as preferencePage from "./preference-page.tsx";
import * as selection from "./selection.ts";
import * as selectionMenu from "./selection-menu.tsx";
import * as selectorBlock from "./selector-block.tsx";
import * as settings from "./settings.ts";

/** The AI tools for the command line that users have, and their choice among them. */
export const aiToolsFeature = getFeature({
  id: "ai-tools",
  // A new module has to be imported above and listed here too. An injectable that its module keeps
  // to itself isn't registered through this list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      declaredTools,
      detection,
      externalTerminal,
      preferencePage,
      selection,
      selectionMenu,
      selectorBlock,
      settings,
    ]),
  dependencies: [
    cliFeatureForRenderer,
    dropDownMenuFeature,
    ostrelCliAgnosticFeature,
    persistedStateFeature,
    preferencesFeature,
    userShellFeature,
    utilityFeature,
  ],
});
