/*
 * Overrides the clearing with a run that does nothing, wherever these global overrides are
 * applied.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { clearStateOnFlagInjectable } from "./clear-state.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(clearStateOnFlagInjectable, () => ({ run: () => {} }))],
});
