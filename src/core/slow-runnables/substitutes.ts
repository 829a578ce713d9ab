/*
 * Sets the threshold to an hour for tests, where it is otherwise 20 seconds.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { millisecondsToBeSlowInjectable } from "./slow-runnables.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(millisecondsToBeSlowInjectable, () => 3_600_000)],
});
