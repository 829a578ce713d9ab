/*
 * Keeps tests from writing logs and from changing how the process treats errors. Both transports
 * are replaced by one that drops its entries, and the two handlers of uncaught errors by runnables
 * that do nothing.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { consoleLoggerTransportInjectable, logLevelInjectable } from "./console.ts";
import { fileTransportInjectable } from "./files.ts";
import { logUncaughtErrorsInjectable, outliveUncaughtErrorsInjectable } from "./uncaught-errors.ts";

/**
 * `as const` keeps the level a literal; as a plain string it would not fit `LogLevel`.
 */
const getSilentTransport = () => ({ level: "error" as const, log: noop });

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(consoleLoggerTransportInjectable, getSilentTransport),
    getGlobalOverride(fileTransportInjectable, getSilentTransport),
    getGlobalOverride(logLevelInjectable, () => "error" as const),
    getGlobalOverride(logUncaughtErrorsInjectable, () => ({ run: noop })),
    getGlobalOverride(outliveUncaughtErrorsInjectable, () => ({ run: noop })),
  ],
});
