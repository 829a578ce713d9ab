/*
 * Binds the command, the dialog, the skills and the writing of files into one feature, and names
 * the features that have to be there with it, such as those for the file system, the toolkit and
 * written folders.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { extensionDevelopmentToolsFeature } from "#extensions/development/page/feature.ts";
import { extensionInstructionsFeature } from "#extensions/instructions/page/feature.ts";
import { dynamicFeaturesPreferencesFeature } from "#extensions/local/page/feature.ts";
import { extensionToolkitFeature } from "#extensions/toolkit/feature.ts";
import { writtenFoldersFeature } from "#extensions/written-folders/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as skills from "../skills.ts";
import * as command from "./command.ts";
import * as dialog from "./dialog.tsx";
import * as writing from "./writing.ts";

/** Makes new extensions on this computer. */
export const extensionScaffoldFeature = getFeature({
  id: "extension-scaffold",
  // Whole modules are handed over, so an injectable has to be exported to be registered, and a new
  // module has to be added here.
  register: (di) => registerInjectablesFromModules(di, [command, dialog, skills, writing]),
  dependencies: [
    aiToolsFeature,
    dynamicFeaturesPreferencesFeature,
    extensionDevelopmentToolsFeature,
    extensionInstructionsFeature,
    extensionToolkitFeature,
    fsFeature,
    writtenFoldersFeature,
  ],
});
