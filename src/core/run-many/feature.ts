import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getRunnableImmediateListenerInjectable } from "./immediate-listener.ts";
import { executeRunnableInjectable, runManyInjectable } from "./run-many.ts";
import { runManySyncInjectable } from "./run-many-sync.ts";

/** Runs all that features contribute to a moment, in the order that it needs. */
export const runManyFeature = getFeature({
  id: "run-many-feature",
  register: (di) =>
    di.register(
      executeRunnableInjectable,
      runManyInjectable,
      runManySyncInjectable,
      getRunnableImmediateListenerInjectable,
    ),
  dependencies: [utilityFeature],
});
