/*
 * Tests the handlers of uncaught errors in a child process, because real uncaught errors would
 * disturb the test runner. The child throws, rejects and throws again, and the lines it prints
 * tell what was logged and whether it lived on.
 */
import { execFile } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

it("logs what nothing caught, and lets the process live on once the application has loaded", async () => {
  // The timers keep the errors in order. Before the last one the listener that keeps the process
  // alive is removed; the monitor listener remains, so that error is still logged, but ends the
  // process.
  const script = `
    import { createContainer } from "#core/container/container.ts";
    import { logErrorInjectionToken } from "#core/logging/contracts.ts";
    import { loggerFeature } from "#core/logging/feature.ts";
    import { registerFeature } from "#core/container/features/register-feature.ts";
    import { logUncaughtErrorsInjectable, outliveUncaughtErrorsInjectable } from ${JSON.stringify(join(import.meta.dirname, "uncaught-errors.ts"))};

    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(di, loggerFeature);
    di.register(logUncaughtErrorsInjectable, outliveUncaughtErrorsInjectable);
    di.override(logErrorInjectionToken, () => (message, error) => console.log(message + ": " + error.message));
    di.inject(logUncaughtErrorsInjectable).run();
    di.inject(outliveUncaughtErrorsInjectable).run();

    setTimeout(() => { throw new Error("a"); });
    setTimeout(() => Promise.reject(new Error("b")), 20);
    setTimeout(() => {
      console.log("still runs");
      process.removeAllListeners("uncaughtException");
      throw new Error("as before the application has loaded");
    }, 40);`;

  // The child ends with an error, so `execFile` rejects. Its error object carries `stdout` too,
  // and `catch` passes it on.
  const { stdout } = await promisify(execFile)(process.execPath, [
    "--input-type=module",
    "-e",
    script,
  ]).catch((error) => error);

  // The last, empty text comes from the final line break.
  expect(stdout.split("\n")).toEqual([
    "Uncaught error in main process: a",
    "Unhandled promise rejection in main process: b",
    "still runs",
    "Uncaught error in main process: as before the application has loaded",
    "",
  ]);
});
