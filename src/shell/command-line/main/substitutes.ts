/*
 * Replaces the socket server in tests with one that opens nothing and has nothing to end.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { startSocketServerInjectable } from "./serving.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(startSocketServerInjectable, () => async () => () => {})],
});
