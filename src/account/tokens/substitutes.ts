import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { createAuthTokenStoreInjectable } from "./store-lifecycle.ts";

/** Nobody signs in where no store opens. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(createAuthTokenStoreInjectable, () => () => new Promise(() => {})),
  ],
});
