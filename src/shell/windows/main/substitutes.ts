/*
 * Replaces the showing of the application window in tests with a function that does nothing and
 * resolves.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { showApplicationWindowInjectable } from "../contracts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(showApplicationWindowInjectable, () => async () => {})],
});
