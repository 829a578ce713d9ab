/*
 * Overrides the clock with one that stands at 0, so measured times come out as 0 ms.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { getCurrentMillisecondsInjectable } from "./with-timing.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(getCurrentMillisecondsInjectable, () => () => 0)],
});
