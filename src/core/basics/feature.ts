import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as ids from "./ids.ts";
import * as orphanPromises from "./orphan-promises.ts";
import * as pathFunctions from "./path-functions.ts";

/** Paths, ids and work that nobody waits for: what most features need. */
export const utilityFeature = getFeature({
  id: "utility",
  register: (di) => registerInjectablesFromModules(di, [ids, orphanPromises, pathFunctions]),
  dependencies: [varsFeature, loggerFeature],
});
