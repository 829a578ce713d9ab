/*
 * Registers the implementations from the `folders` module for the two shared functions that
 * `writtenFoldersFeature` declares, and depends on that feature so that the declarations are there
 * too.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { writtenFoldersFeature } from "../feature.ts";
import * as folders from "./folders.ts";

/** Writes whole folders for makers of extensions. */
export const writtenFoldersMainFeature = getFeature({
  id: "written-folders-main",
  register: (di) => registerInjectablesFromModules(di, [folders]),
  dependencies: [sharedFunctionsMainFeature, writtenFoldersFeature],
});
