import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { openSecretStoreInjectable } from "./open-secret-store.ts";

/** The user has no keyring. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(openSecretStoreInjectable, () => async () => undefined)],
});
