/*
 * Replaces main's two readers of the real computer: the facts become the shared record for tests,
 * and the system's version is "6.0.0" without loading anything.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { platformFactsForTests } from "../substitutes.ts";
import { getOperatingSystemVersionInjectable, platformFactsInjectable } from "./platform-facts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(platformFactsInjectable, () => platformFactsForTests),
    getGlobalOverride(getOperatingSystemVersionInjectable, () => async () => "6.0.0"),
  ],
});
