/*
 * Registers the loader of the teaching and the writer of the instruction files as one feature. Its
 * dependencies name the other features that have to be there with it, such as those for paths, the
 * command line and written folders. A further module with injectables has to join the list given
 * to `register`.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { aiToolDrivingPreferencesFeature } from "#assistant/driving/feature.ts";
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { writtenFoldersFeature } from "#extensions/written-folders/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import * as loadTeaching from "./load-teaching.ts";
import * as write from "./write.ts";

/** Tells makers of extensions, and their AI tools, what this application offers. */
export const extensionInstructionsFeature = getFeature({
  id: "extension-instructions",
  register: (di) => registerInjectablesFromModules(di, [loadTeaching, write]),
  dependencies: [
    aiToolDrivingPreferencesFeature,
    ostrelPlatformConfigFeature,
    appPathsFeature,
    ostrelCliAgnosticFeature,
    writtenFoldersFeature,
  ],
});
