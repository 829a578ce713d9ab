/*
 * Starts real programs through the tokens of a connected main process and window, and checks
 * output, failures, signals, integrity checks, clean-up and back-pressure. Fresh processes and a
 * fresh temporary folder are made before each test, so registrations and files don't leak from one
 * test to the next. The parametrized block holds both sides to the same expectations; the later
 * tests pick the side that they are about. Many scripts leave files in the folder, which show how
 * far a program has come or whether it ran.
 */
import { readdir, readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Readable } from "node:stream";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getTypedSpecifier } from "#core/container/injection-token.ts";
import { environmentVariableAccessInjectionToken } from "#core/platform/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import * as contracts from "./contracts.ts";
import { cliFeatureForMain, execMainFeature } from "./main/feature.ts";
import { cliFeatureForRenderer, execWindowFeature } from "./page/feature.ts";
import { programEventsInjectable } from "./program-events.ts";

const toolKind = getTypedSpecifier<{ sha256: string }>()("tool");

/**
 * Counts a tool as intact when the checksum of its file equals the sha256 that the caller passes
 * along with the request.
 */
const toolCheckInjectable = getInjectable2({
  id: "tool-check",
  injectionToken: contracts.checkFileIntegrityInjectionToken.for(toolKind),
  consumptions: [contracts.getChecksumInjectionToken],
  instantiate: (di) => {
    const getChecksum = di.inject(contracts.getChecksumInjectionToken);

    return () =>
      async (path, { sha256 }) =>
        (await getChecksum()(path)) === sha256;
  },
});

let processes: Awaited<ReturnType<typeof connectProcesses>>;
let folder: string;

beforeEach(async () => {
  processes = await connectProcesses({
    main: [execMainFeature, cliFeatureForMain],
    window: [execWindowFeature, cliFeatureForRenderer],
  });
  folder = await createTemporaryFolder();
});

const inShell = (script: string) => ({ filePath: "/bin/sh", args: ["-c", script] });

describe.each(["main", "window"] as const)("in %s", (name) => {
  let di: Container;

  beforeEach(() => {
    // The two sides have containers of their own, so the check is registered on the one under
    // test.
    di = processes[name];
    di.register(toolCheckInjectable);
  });

  it("runs a program to its end", async () => {
    const execFile = di.inject(contracts.execFileInjectionToken);

    // The umlaut and the sharp s take more than one byte each, so this shows that text is encoded
    // and decoded alike. As cat copies until its input ends, "done" also proves that the input is
    // closed.
    expect(await execFile({ ...inShell("cat; echo done"), input: "Größe " })).toEqual({
      isOk: true,
      value: "Größe done\n",
    });
    // There is no input here, yet cat has to come to an end: the program's input must be closed
    // all the same, or this would hang.
    expect(await execFile(inShell("cat; echo out; echo why >&2; exit 3"))).toMatchObject({
      isOk: false,
      error: { code: 3, stdout: "out\n", stderr: "why\n" },
    });
    expect(await execFile({ filePath: "/missing" })).toMatchObject({ error: { code: "ENOENT" } });
    // Node.js refuses a null byte in an argument by throwing instead of emitting an event. Callers
    // must still get a failed result.
    expect(await execFile({ filePath: "/bin/true", args: ["\0"] })).toMatchObject({ isOk: false });
  });

  it("survives a program that does not read its input, or writes much", async () => {
    const execFile = di.inject(contracts.execFileInjectionToken);
    // Far more than a pipe holds. With "exit 0" the rest of the input can't be delivered, and with
    // cat the output has to be read while the input is still being written.
    const input = "x".repeat(5_000_000);

    expect(await execFile({ ...inShell("exit 0"), input })).toMatchObject({ isOk: true });
    expect(await execFile({ ...inShell("cat"), input })).toEqual({ isOk: true, value: input });
  });

  it("ends a program that is aborted", async () => {
    const controller = new AbortController();
    // The file is touched after the echo, so once it exists the text has been written. Because of
    // exec, sleep takes the place of the shell and is itself the process to be ended.
    const running = di.inject(contracts.execFileInjectionToken)({
      ...inShell("echo started; touch started; exec sleep 100"),
      options: { cwd: folder, signal: controller.signal },
    });
    await expect.poll(() => readdir(folder)).toEqual(["started"]);
    // What it has written is read in the next turn.
    await setTimeout(1);
    controller.abort();

    // The promise resolves with a failed result instead of rejecting, and keeps what was written
    // before the abort.
    expect(await running).toMatchObject({ error: { name: "AbortError", stdout: "started\n" } });
  });

  it("gives a running program", async () => {
    const program = di.inject(contracts.spawnInjectionToken)("/bin/sh", [
      "-c",
      "read line; echo got $line; echo why >&2; exit 3",
    ]);
    const seen: unknown[] = [];
    // A chunk may be a plain Uint8Array, which String would turn into numbers with commas.
    // Buffer.from makes it text.
    program.stdout?.on("data", (chunk) => seen.push(String(Buffer.from(chunk))));
    program.stderr?.on("data", (chunk) => seen.push(String(Buffer.from(chunk))));
    program.stdout?.on("close", () => seen.push("stdout is closed"));
    const end = new Promise((resolve) => program.on("close", (...how) => resolve(how)));
    // Two pieces have to arrive in order and as one line: "te" and "xt\n" become "text".
    program.stdin?.write("te");
    program.stdin?.end("xt\n");

    expect(await end).toEqual([3, null]);
    // Sorted, because the two outputs have no fixed order between them.
    expect(seen.toSorted()).toEqual(["got text\n", "stdout is closed", "why\n"]);

    const controller = new AbortController();
    const sleeping = di.inject(contracts.spawnInjectionToken)("/bin/sleep", ["100"], {
      signal: controller.signal,
    });
    const stop = new Promise((resolve) => sleeping.on("close", (...how) => resolve(how)));
    // Waits for the start, so that a running program is aborted and not one still being started.
    sleeping.on("spawn", () => controller.abort());
    // An abort is also emitted as an error, which would be thrown if nobody listened.
    sleeping.on("error", () => {});
    expect(await stop).toEqual([null, "SIGTERM"]);

    // Spawning returns a program even when there is none to run; the failure comes later as an
    // event.
    const missing = di.inject(contracts.spawnInjectionToken)("/missing");
    const failure = new Promise((resolve) => missing.on("error", resolve));
    expect(await failure).toMatchObject({ code: "ENOENT" });
  });

  it("starts no program with a changed byte", async () => {
    const tool = join(folder, "tool");
    const marker = join(folder, "marker");
    await writeFile(tool, `#!/bin/sh\ntouch ${marker}; echo "$PATH"\n`, { mode: 0o755 });
    const sha256 = await di.inject(contracts.getChecksumInjectionToken)(tool);
    const execTool = di.inject(contracts.execFileSecureInjectionToken)(toolKind);
    const spawnTool = di.inject(contracts.spawnSecureInjectionToken)(toolKind);

    expect(await execTool({ filePath: tool }, { sha256 })).not.toBe("");
    // Fails if the marker is missing, so it also proves that the intact tool ran. From here on, a
    // marker would mean that the changed tool ran.
    await rm(marker);

    const bytes = await readFile(tool);
    // Turns the final newline into a space. The script has the same length and would still work,
    // so nothing but the integrity check can stop it.
    bytes[bytes.length - 1] = 0x20;
    await writeFile(tool, bytes);

    await expect(execTool({ filePath: tool }, { sha256 })).rejects.toThrow(
      new contracts.BinaryIntegrityError(
        `Tried to exec file "${tool}", but integrity check failed.`,
      ),
    );
    await expect(spawnTool({ command: tool }, { sha256 })).rejects.toThrow(
      new contracts.BinaryIntegrityError(
        `Tried to spawn process for "${tool}", but integrity check failed.`,
      ),
    );
    // No marker has come back, so neither call started the tool.
    expect(await readdir(folder)).toEqual(["tool"]);
  });
});

it("gives a checked program the caller's environment, with all folders of programs", async () => {
  const { main } = processes;
  main.register(toolCheckInjectable);
  main
    .inject(environmentVariableAccessInjectionToken)
    .update({ PATH: "/usr/bin:/bin", OTHER: "1" });
  const sha256 = await main.inject(contracts.getChecksumInjectionToken)("/usr/bin/env");
  const spawnTool = main.inject(contracts.spawnSecureInjectionToken)(toolKind);

  const getEnvironment = async (env?: contracts.Environment) => {
    const request = { command: "/usr/bin/env", options: env ? { env } : {} };
    const program = await spawnTool(request, { sha256 });
    const lines = await text(program.stdout as unknown as Readable);

    return lines.trim().split("\n");
  };

  // The caller's variables replace the others, so OTHER is absent. PATH is joined instead:
  // "/own:/bin" comes first, then "/usr/bin" is added from "/usr/bin:/bin", and "/bin" is not
  // repeated.
  expect(await getEnvironment({ OWN: "2", PATH: "/own:/bin" })).toEqual([
    "OWN=2",
    "PATH=/own:/bin:/usr/bin",
  ]);
  expect(await getEnvironment()).toContain("OTHER=1");
});

it("ends the programs of a page that goes with all that they started, unless they may outlive it", async () => {
  const { window } = processes;
  const spawn = window.inject(contracts.spawnInjectionToken);
  // The shell writes down the id of a sleep that it started, not its own, then ignores SIGTERM and
  // waits. A polite signal to the shell alone would leave both running.
  const start = (name: string) => `sleep 100 & echo $! > ${folder}/${name}; trap "" TERM; wait`;
  spawn("/bin/sh", ["-c", start("spawned")]);
  const free = spawn("/bin/sh", ["-c", start("free")]);
  // Marks the program as one that may outlive its page.
  free.unref();
  // This promise may reject once the page is gone, and an unhandled rejection would fail the test
  // run.
  window
    .inject(contracts.execFileInjectionToken)(inShell(start("file")))
    .catch(noop);
  window.inject(contracts.cliExecuteInjectionToken)(start("line")).catch(noop);
  await expect.poll(() => readdir(folder)).toHaveLength(4);

  const areRunning = async () => {
    const names = await readdir(folder);
    const running = await Promise.all(
      names.map(async (name) => {
        const id = Number(await readFile(join(folder, name), "utf8"));

        // Signal 0 is not delivered: kill merely succeeds if the process exists. It is run by
        // main, which is still there after the page has closed.
        return processes.main.inject(contracts.execFileInjectionToken)({
          filePath: "/bin/kill",
          args: ["-0", String(id)],
        });
      }),
    );

    return names.filter((_, index) => running[index]?.isOk);
  };
  // Makes sure that the programs were running beforehand, or their absence later would prove
  // nothing.
  expect(await areRunning()).toHaveLength(4);

  processes.closePage();

  await expect.poll(areRunning, { timeout: 5_000 }).toEqual(["free"]);
  // Nobody else ends this one, so the test does. The shell's wait then returns and the shell exits
  // too.
  process.kill(Number(await readFile(join(folder, "free"), "utf8")));
});

it("leaves main alive when a window writes to a program that no longer reads", async () => {
  // The shell closes its input but lives on for a moment, so the write meets a closed pipe while
  // the program is running. Receiving code 3 shows that main survived to report it.
  const program = processes.window.inject(contracts.spawnInjectionToken)("/bin/sh", [
    "-c",
    "exec 0<&-; sleep 0.3; exit 3",
  ]);
  const end = new Promise((resolve) => program.on("close", (...how) => resolve(how)));
  program.stdin?.end("x".repeat(1_000_000));

  expect(await end).toEqual([3, null]);
});

it("tells how a script of Node.js has ended", async () => {
  const script = join(folder, "script.mjs");
  await writeFile(
    script,
    'console.log("out"); console.error("why"); process.exit(process.argv[2]);',
  );
  const fork = processes.main.inject(contracts.forkInjectable);

  // The script exits with its first argument: "0" gives its output as a success, "3" a failure
  // with the code as a number and what was written to stderr.
  expect(await fork(script, ["0"])).toEqual({ isOk: true, value: "out\n" });
  expect(await fork(script, ["3"])).toMatchObject({
    isOk: false,
    error: { code: 3, stderr: "why\n" },
  });
});

it("lets a program write no faster than its window reads", async () => {
  const size = 2_000_000;
  // Takes the events straight from main, so that the test itself decides when the next one is
  // read.
  const events = processes.main
    .inject(programEventsInjectable)({
      programId: "writer",
      command: "/bin/sh",
      args: ["-c", `head -c ${size} /dev/zero; touch ${folder}/ended`],
      options: {},
      signal: new AbortController().signal,
    })
    [Symbol.asyncIterator]();
  let read = 0;

  const readNext = async () => {
    const { value, done } = await events.next();
    // Counts bytes of stdout. Other events add nothing, nor does the end, where there is no value.
    read += value?.[0] === "stdout" ? value[1].length : 0;

    return !done;
  };

  // Events such as the start may come first, so this reads on until output has begun to flow.
  while (read === 0) {
    await readNext();
  }
  // Nobody reads during this pause. If main went on collecting output, head would finish and the
  // file "ended" would appear.
  await setTimeout(300);
  expect(await readdir(folder)).toEqual([]);

  // Reading on lets the program finish, and the sum shows that holding it back lost no bytes.
  while (await readNext());
  expect(read).toBe(size);
});
