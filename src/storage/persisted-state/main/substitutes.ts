/*
 * Keeps tests from adding a listener to the exit of the process they run in.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { onExitOfProcessInjectable } from "./write-values.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(onExitOfProcessInjectable, () => () => {})],
});
