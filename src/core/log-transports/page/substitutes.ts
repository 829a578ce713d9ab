/*
 * Swaps both log transports of the page for silent ones by global overrides, so that under them an
 * entry reaches neither the window's console nor the main process.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import type { LogTransport } from "#core/logging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { browserLoggerTransportInjectable, ipcLogTransportInjectable } from "./transports.ts";

/**
 * Each override calls this for an object of its own.
 */
const createSilentTransport = (): LogTransport => ({ level: "error", log: noop });

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(browserLoggerTransportInjectable, createSilentTransport),
    getGlobalOverride(ipcLogTransportInjectable, createSilentTransport),
  ],
});
