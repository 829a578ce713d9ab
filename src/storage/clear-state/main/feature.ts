/*
 * Bundles the clearing of state with its substitute, and names the features that it builds on,
 * such as those for paths, files and logging.
 */
import { appPathsSetupMainFeature } from "#core/application-paths/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import * as clearState from "./clear-state.ts";
import * as substitutes from "./substitutes.ts";

/**
 * Whatever clear-state.ts injects has to come from these dependencies, so a new injection there
 * may need another feature here.
 */
export const clearStateMainFeature = getFeature({
  id: "clear-state-main",
  register: (di) => registerInjectablesFromModules(di, [clearState, substitutes]),
  dependencies: [
    appPathsSetupMainFeature,
    electronMainFeature,
    fsMainFeature,
    loggerFeature,
    utilityFeature,
    varsFeature,
  ],
});
