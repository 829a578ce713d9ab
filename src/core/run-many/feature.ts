import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as immediateListener from "./immediate-listener.ts";
import * as runMany from "./run-many.ts";
import * as runManySync from "./run-many-sync.ts";

/** Runs all that features contribute to a moment, in the order that it needs. */
export const runManyFeature = getFeature({
  id: "run-many-feature",
  register: (di) => registerInjectablesFromModules(di, [immediateListener, runMany, runManySync]),
  dependencies: [utilityFeature],
});
