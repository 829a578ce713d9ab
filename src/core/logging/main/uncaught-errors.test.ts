/*
 * Runs a script in a Node process of its own and compares what it prints, since errors that
 * nothing catches would otherwise hit the test runner itself.
 */
import { execFile } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

it("keeps the process running after errors that nothing caught", async () => {
  // JSON.stringify quotes the path and escapes the backslashes of Windows. The timers are set
  // apart so that the lines come in a fixed order, the last one after both errors.
  const script = `
    import { createContainer } from "#core/container/container.ts";
    import { logErrorInjectionToken } from "#core/logging/contracts.ts";
    import { loggerFeature } from "#core/logging/feature.ts";
    import { registerFeature } from "#core/container/features/register-feature.ts";
    import { logUncaughtErrorsInjectable } from ${JSON.stringify(join(import.meta.dirname, "uncaught-errors.ts"))};

    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(di, loggerFeature);
    di.register(logUncaughtErrorsInjectable);
    di.override(logErrorInjectionToken, () => (message, error) => console.log(message + ": " + error.message));
    di.inject(logUncaughtErrorsInjectable).run();

    setTimeout(() => { throw new Error("a"); });
    setTimeout(() => Promise.reject(new Error("b")), 20);
    setTimeout(() => console.log("still runs"), 40);`;

  // Rejects if the script ends with an exit code other than 0, as it would after an uncaught error
  // without the handlers.
  const { stdout } = await promisify(execFile)(process.execPath, [
    "--input-type=module",
    "-e",
    script,
  ]);

  // The empty text at the end comes from the final line break.
  expect(stdout.split("\n")).toEqual([
    "Uncaught error in main process: a",
    "Unhandled promise rejection in main process: b",
    "still runs",
    "",
  ]);
});
