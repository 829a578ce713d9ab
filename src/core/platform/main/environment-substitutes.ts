/*
 * Lets tests begin with no environment variables, so that their results don't depend on the
 * computer's own.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { initialEnvironmentInjectable } from "./initial-environment.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(initialEnvironmentInjectable, () => ({}))],
});
