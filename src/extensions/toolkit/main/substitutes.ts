import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { portOfExtensionPackagesInjectable } from "./serving.ts";

/** Applications of tests serve nothing. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(portOfExtensionPackagesInjectable, () => 0)],
});
