import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import * as temporaryFolders from "./temporary-folders.ts";

/** Keeps what is needed for as long as the application runs, and no longer. */
export const temporaryFoldersFeature = getFeature({
  id: "temporary-folders",
  register: (di) => registerInjectablesFromModules(di, [temporaryFolders]),
  dependencies: [appPathsFeature, loggerFeature, withAutoDisposeFeature],
});
