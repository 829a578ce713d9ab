/*
 * Runs the fixture as a real process and reads what its successor prints to the output it
 * inherits.
 */
import { execFile } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

it("starts the application as before, without what was meant for one start", async () => {
  const { stdout } = await promisify(execFile)(process.execPath, [
    join(import.meta.dirname, "restart.fixture.ts"),
    ..."--user-data-dir=/data --hidden ostrel://app/open --clear-state --safe-mode".split(" "),
  ]);

  // The switch comes last because a restart removes and then appends it.
  expect(stdout).toBe("--user-data-dir=/data --safe-mode\n");
});
