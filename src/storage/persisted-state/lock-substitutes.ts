import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { holdLockInjectable } from "./exclusive-work.ts";

/** Windows of tests have no streams, by which locks are held. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(
      holdLockInjectable,
      () =>
        async function* () {
          yield true;
        },
    ),
  ],
});
