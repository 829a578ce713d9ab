/*
 * Lets a real launcher start a login entry and compares the arguments that arrive with those that
 * were given. The started program writes them to a file in a temporary home, which the test waits
 * for and reads.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { hasProgram } from "./desktop-session.fixture.ts";
import { setLoginItem } from "./login-item.ts";
import { runProgram } from "./run-program.ts";

let home: string;

beforeEach(() => {
  // The space in the folder's name makes the program's path need quotes in the entry.
  home = mkdtempSync(join(tmpdir(), "login item-"));
});

afterEach(() => {
  rmSync(home, { recursive: true });
});

it.skipIf(!hasProgram("gio"))("starts with exactly the given arguments, until off", async () => {
  const environment = { PATH: process.env.PATH, HOME: home };
  const program = join(home, "100% program.mjs");
  const heard = join(home, "heard");
  // Renaming a finished file means that "heard" is complete as soon as it exists, so the wait
  // below can't end on half of it.
  writeFileSync(
    program,
    `import { renameSync, writeFileSync } from "node:fs";
     writeFileSync("${heard}.part", JSON.stringify(process.argv.slice(2)));
     renameSync("${heard}.part", "${heard}");`,
  );
  const parts = [
    "--hidden",
    "",
    "a b",
    "%u",
    "$HOME",
    "`id`",
    'say "hi"',
    "\\n\\",
    "two\nlines",
    "é;",
  ];
  const application = {
    id: "ostrel",
    name: "Ostrel\\new",
    command: [process.execPath, program, ...parts],
  };
  const entry = join(home, ".config/autostart/ostrel.desktop");

  expect(await setLoginItem(application, true, environment)).toBe(true);
  await runProgram("gio", ["launch", entry], { environment });
  await vi.waitFor(() => expect(existsSync(heard)).toBe(true), 10_000);
  expect(JSON.parse(readFileSync(heard, "utf8"))).toEqual(parts);

  await setLoginItem(application, false, environment);
  // Switching off twice checks that a missing entry is no error.
  await setLoginItem(application, false, environment);
  expect(existsSync(entry)).toBe(false);
});
