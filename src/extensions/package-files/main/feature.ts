/*
 * Registers in main the functions that reading.ts implements, and names as dependencies the
 * feature that declares them, the registry that archives come from, and the main side of shared
 * functions.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { packageRegistryMainFeature } from "#extensions/registry/main/feature.ts";
import { extensionFilesFeature } from "../feature.ts";
import * as reading from "./reading.ts";

/** Reads what extensions say of themselves. */
export const extensionFilesMainFeature = getFeature({
  id: "extension-files-main",
  register: (di) => registerInjectablesFromModules(di, [reading]),
  dependencies: [extensionFilesFeature, packageRegistryMainFeature, sharedFunctionsMainFeature],
});
