/*
 * Fixes the state of a sign-in to a known string in tests, so that addresses built with it are
 * predictable.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { getOpenIdClientStateInjectable } from "./identity-server.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(getOpenIdClientStateInjectable, () => () => "some-state")],
});
