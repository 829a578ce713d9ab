/*
 * Collects the injectables that four modules export into a single feature and names the file
 * system's feature as its dependency. The feature of the main process depends on this one in turn.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as activityJournal from "./activity-journal.ts";
import * as extensionCode from "./extension-code.ts";
import * as reloading from "./reloading.ts";
import * as watching from "./watching.ts";

/** The parts of the runtime of extensions that both processes have. */
export const extensionRuntimeFeature = getFeature({
  id: "extension-runtime",
  register: (di) =>
    registerInjectablesFromModules(di, [activityJournal, extensionCode, reloading, watching]),
  dependencies: [fsFeature],
});
