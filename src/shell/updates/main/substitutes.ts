/*
 * Gives tests no installation, so the updater is inactive and its download refuses to run.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { installationInjectable } from "./updater.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(installationInjectable, () => undefined)],
});
