/*
 * Gives tests an empty environment for main, which keeps the variables of the machine out of them.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { processEnvironmentInjectable } from "./tell-windows-when-loaded.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(processEnvironmentInjectable, () => ({}))],
});
