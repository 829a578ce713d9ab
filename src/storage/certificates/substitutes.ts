/*
 * Gives tests a system without authorities, so `getCAs` yields undefined until a test overrides
 * this.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { requestSystemCAsInjectionToken } from "./contracts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(requestSystemCAsInjectionToken, () => async () => [])],
});
