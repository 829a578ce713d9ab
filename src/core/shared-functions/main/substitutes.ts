import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { onStreamInjectable } from "./answer-windows.ts";

/** Windows of tests send no more than requests. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(onStreamInjectable, () => () => () => {})],
});
