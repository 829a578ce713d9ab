/*
 * Joins five neighbouring modules into one feature, under which their injectables enter the
 * container together. The features it depends on are named beside them, among them those for AI
 * tools, for terminals in the main view and for governance. Nothing runs here: the modules do
 * their work once something injects what they export.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { extensionGovernanceFeature } from "#extensions/governance/page/feature.ts";
import { dynamicFeaturesPreferencesFeature } from "#extensions/local/page/feature.ts";
import { extensionFilesWindowFeature } from "#extensions/package-files/page/feature.ts";
import { extensionToolkitFeature } from "#extensions/toolkit/feature.ts";
import { terminalForMainViewTabFeature } from "#terminal/main-view-terminals/page/feature.ts";
import { hostShellSpawnRendererFeature } from "#terminal/programs/page/feature.ts";
import * as buildNotices from "./build-notices.ts";
import * as cloning from "./cloning.ts";
import * as npm from "./npm.ts";
import * as npmMissing from "./npm-missing.tsx";
import * as terminal from "./terminal.tsx";

/** Brings the sources of extensions onto this computer, and opens them for who changes them. */
export const extensionDevelopmentToolsFeature = getFeature({
  id: "extension-development-tools",
  // The modules are handed over as whole namespaces. A new file therefore has no effect until it
  // is imported above and added to this list.
  register: (di) =>
    registerInjectablesFromModules(di, [buildNotices, cloning, npm, npmMissing, terminal]),
  dependencies: [
    aiToolsFeature,
    dynamicFeaturesPreferencesFeature,
    extensionFilesWindowFeature,
    extensionGovernanceFeature,
    extensionToolkitFeature,
    hostShellSpawnRendererFeature,
    terminalForMainViewTabFeature,
  ],
});
