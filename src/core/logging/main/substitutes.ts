/*
 * Keeps main's logging quiet under these overrides: the file transport writes nothing, the log
 * level becomes "error", and the two injectables for uncaught errors get a `run` that does
 * nothing, so they attach no handlers to the process.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { logLevelInjectable } from "./console.ts";
import { fileTransportInjectable } from "./files.ts";
import { logUncaughtErrorsInjectable, outliveUncaughtErrorsInjectable } from "./uncaught-errors.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(fileTransportInjectable, () => ({ level: "error" as const, log: noop })),
    getGlobalOverride(logLevelInjectable, () => "error" as const),
    getGlobalOverride(logUncaughtErrorsInjectable, () => ({ run: noop })),
    getGlobalOverride(outliveUncaughtErrorsInjectable, () => ({ run: noop })),
  ],
});
