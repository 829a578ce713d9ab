/*
 * Starts programs from a window container that is connected with one for main, so that requests,
 * messages and the processes themselves are tested together. The programs are real ones such as
 * `sh` and `sleep`, which have to be on the computer. Both containers are made anew for each test.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Container } from "#core/container/di.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { recordLog } from "#testing/record-log.ts";
import {
  runInPseudoTerminalInjectionToken,
  runProgramInjectionToken,
  spawnDetachedOnHostInjectionToken,
} from "./contracts.ts";
import { hostShellSpawnMainFeature } from "./main/feature.ts";
import { hostShellSpawnRendererFeature } from "./page/feature.ts";

let window: Container;

beforeEach(async () => {
  ({ window } = await connectProcesses({
    main: [hostShellSpawnMainFeature],
    window: [hostShellSpawnRendererFeature],
    prepare: (di) => recordLog(di, []),
  }));
});

// The last command fails after two seconds, but counts as started since it has outlasted the 1,500
// ms that are waited for.
it.each([
  ["exit 0", { ok: true }],
  ["echo boom >&2; exit 2", { ok: false, reason: "exit code 2: boom" }],
  ["exit 2", { ok: false, reason: "exit code 2" }],
  ["sleep 2; exit 2", { ok: true }],
])("tells whether %j has started", async (commandLine, outcome) => {
  expect(await window.inject(spawnDetachedOnHostInjectionToken)(commandLine)).toEqual(outcome);
});

// The program adds the greeting from its environment, so "yes hello" can't be a mere echo of what
// was typed.
it("runs a program in a pseudo-terminal, which reads what is written to it", async () => {
  let output = "";
  const run = window.inject(runInPseudoTerminalInjectionToken)(
    "sh",
    ["-c", 'read answer; echo "$answer $greeting"; exit 3'],
    {
      env: { PATH: "/usr/bin:/bin", greeting: "hello" },
      onOutput: (text) => {
        output += text;
      },
    },
  );
  // It may not have started yet.
  await expect
    .poll(() => {
      // Written again at each poll, because a text that comes before the program has started may
      // be lost. "\r" is the Enter key.
      run.write("yes\r");

      return output;
    })
    .toContain("yes hello");

  expect(await run.exited).toBe(3);
});

it("ends a program in a pseudo-terminal", async () => {
  const run = window.inject(runInPseudoTerminalInjectionToken)("sleep", ["100"]);
  // Repeated for the same reason as the writing above: the first call may come before there is
  // anything to end.
  const killing = setInterval(run.kill, 50);

  await run.exited;
  clearInterval(killing);
});

// Checks the command and the folder separately: `sh` exists, so in the second case only the folder
// can be the obstacle.
it("has no exit code of what can't be started", async () => {
  const run = window.inject(runInPseudoTerminalInjectionToken);

  expect(await run("no-such-program", []).exited).toBeUndefined();
  expect(await run("sh", [], { cwd: "/no/such/folder" }).exited).toBeUndefined();
});

it("gives what a program has written as plain text", async () => {
  const run = window.inject(runProgramInjectionToken);
  // `cat` passes the input on and ends only because the input is closed. "wrong" goes to standard
  // error and must not show up in `standardOutput`.
  const script = "printf '\\033[1mbold\\033[0m '; cat; echo wrong >&2; exit 4";

  expect(await run("sh", ["-c", script], { input: "input" })).toMatchObject({
    exitCode: 4,
    standardOutput: "bold input",
    cancelled: false,
  });
  // The dollar sign and the apostrophe come back unchanged, which shows that the argument was
  // quoted for the shell.
  expect(await run("echo", ["it's $HOME"], { shell: true })).toMatchObject({
    exitCode: 0,
    output: "it's $HOME\n",
  });
  expect(await run("no-such-program", [])).toMatchObject({ exitCode: undefined });

  const cancelling = AbortSignal.timeout(100);
  expect(await run("sleep", ["100"], { signal: cancelling })).toMatchObject({ cancelled: true });
});

it("ends with a program all that this has started", async () => {
  const stopping = new AbortController();
  let startedId = 0;
  // The shell prints the id of the `sleep` in its background and then ignores TERM, so it doesn't
  // end at a polite request.
  const running = window.inject(runProgramInjectionToken)(
    "sh",
    ["-c", 'sleep 100 & echo $!; trap "" TERM; wait'],
    {
      signal: stopping.signal,
      onStandardOutput: (text) => {
        startedId = Number(text);
      },
    },
  );
  // Waits for the id before stopping. With 0, the check below would ask about the test's own
  // process group.
  await expect.poll(() => startedId).toBeGreaterThan(0);
  stopping.abort();

  expect(await running).toMatchObject({ cancelled: true });
  // Signal 0 ends nothing, but throws once there is no such process. The outcome may be there
  // before the processes are gone, hence the waiting.
  await vi.waitFor(() => expect(() => process.kill(startedId, 0)).toThrow(), 10_000);
});
