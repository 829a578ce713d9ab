/*
 * Opening the status store never finishes in tests, so its box stays empty and the status reads as
 * false.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { initializeStatusStoreInjectable } from "./status.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(initializeStatusStoreInjectable, () => () => new Promise(() => {})),
  ],
});
