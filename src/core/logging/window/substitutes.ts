/*
 * Replaces the window's console transport with one that does nothing, so that under this override
 * log entries stay out of the console.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/defined.ts";
import { browserLoggerTransportInjectable } from "./transports.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(browserLoggerTransportInjectable, () => ({
      level: "error" as const,
      log: noop,
    })),
  ],
});
