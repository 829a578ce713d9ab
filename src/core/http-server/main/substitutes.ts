/*
 * Registers a global override for the function that makes HTTP servers, for use in tests.
 */
import {
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { createHttpServerInjectable } from "./contracts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverrideForFunction(createHttpServerInjectable)],
});
