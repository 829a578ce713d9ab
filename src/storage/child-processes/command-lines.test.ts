import { beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { environmentVariableAccessInjectionToken } from "#core/platform/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import {
  cliExecuteInjectionToken,
  execKubectlForClusterInjectionToken,
  executeCliCommandInjectionToken,
  runCliCommandInjectionToken,
  runKubectlInjectionToken,
} from "./contracts.ts";
import { cliFeatureForMain, execMainFeature } from "./main/feature.ts";
import { cliFeatureForRenderer } from "./page/feature.ts";

let window: Container;

/** What the stand-in for kubectl was asked, and how that ended. */
let runs: unknown[];

const kubectlInjectable = getInjectable2({
  id: "kubectl",
  injectionToken: execKubectlForClusterInjectionToken,
  instantiate:
    () =>
    async (clusterId) =>
    async ({ args = [], input, options }) => {
      // Recorded before the outcome is decided, so failed runs are listed too. The input comes
      // last, as undefined when none was given.
      runs.push([clusterId, ...args, input]);

      if (args[0] === "fail") {
        // The spaces and the line break are there on purpose: the window must see exactly "not
        // found", and not "Command failed".
        throw Object.assign(new Error("Command failed"), { stderr: " not found \n" });
      }

      // Standard error is filled here too, but with words that don't explain the failure. The
      // error's own message must win.
      if (args[0] === "overflow") {
        throw Object.assign(new RangeError("stdout maxBuffer length exceeded"), {
          code: "ERR_CHILD_PROCESS_STDIO_MAXBUFFER",
          stderr: "Defaulted container",
        });
      }

      if (args[0] === "wait") {
        // Settles only through the signal, so a run with "wait" hangs unless it is aborted.
        await new Promise((_, reject) => {
          options?.signal?.addEventListener("abort", () => {
            runs.push("aborted");
            reject(new Error("aborted"));
          });
        });
      }

      return "pods";
    },
});

beforeEach(async () => {
  const processes = await connectProcesses({
    main: [execMainFeature, cliFeatureForMain],
    window: [cliFeatureForRenderer],
  });
  runs = [];
  processes.main.register(kubectlInjectable);
  // `PATH` lets the shell find programs such as `cat` and `tr`. `SHARED` shows that the
  // application's variables reach the command line.
  processes.main
    .inject(environmentVariableAccessInjectionToken)
    .update({ PATH: "/usr/bin:/bin", SHARED: "a" });
  ({ window } = processes);
});

describe("a command line", () => {
  it("runs in the shell with the application's environment", async () => {
    const execute = window.inject(cliExecuteInjectionToken);

    // `cat` ends only because its input is closed, otherwise the test would hang. The echo then
    // gives "ac", which `tr` turns into "bc".
    expect(await execute('cat; echo "$SHARED$OWN" | tr a b', { env: { OWN: "c" } })).toEqual({
      isOk: true,
      value: "bc\n",
    });
  });

  it("may write much", async () => {
    // Far above the 1 MiB at which Node.js cuts off the output of a program by default.
    const outcome = await window.inject(cliExecuteInjectionToken)("head -c 5000000 /dev/zero");

    expect(outcome.isOk && outcome.value.length).toBe(5_000_000);
  });

  // The first command exits with 0 and fails only because it wrote to standard error. The second
  // writes nothing and fails by its exit code.
  it.each([
    [
      "echo out; echo why >&2",
      {
        id: "cli-execution-failure-for-stderr",
        message:
          'Tried to execute CLI-command "echo out; echo why >&2", but it failed for stderr being populated: "why\n"',
        payload: { stdout: "out\n", stderr: "why\n" },
      },
    ],
    [
      "exit 2",
      {
        id: "cli-execution-failure",
        message:
          'Tried to execute CLI-command "exit 2", but it failed with "Command failed: exit 2\n"',
        payload: { cmd: "exit 2", killed: false, code: 2, signal: null },
      },
    ],
  ])("tells how %o failed", async (command, error) => {
    expect(await window.inject(cliExecuteInjectionToken)(command)).toEqual({ isOk: false, error });
    await expect(window.inject(runCliCommandInjectionToken)(command)).rejects.toThrow(
      error.message,
    );
  });
});

it("tells that a command line could not even start", async () => {
  // Linux takes at most 128 KiB in a single argument, so the shell itself can't be started and
  // there is no exit code, only the system's error.
  expect(
    await window.inject(cliExecuteInjectionToken)(`echo ${"x".repeat(200_000)}`),
  ).toMatchObject({
    isOk: false,
    error: { id: "cli-execution-failure", payload: { code: "E2BIG" } },
  });
});

describe("a command with values", () => {
  const execute = (commandTemplate: string, values: Readonly<Record<string, string>>) =>
    window.inject(executeCliCommandInjectionToken, { commandTemplate })(values);

  // "{b}" must stay as it is and not be filled in turn, "-n" must not be taken for an option, and
  // an empty value must still count as an argument.
  it.each([
    "'; echo hacked; '",
    "$(echo hacked) `echo hacked` $SHARED",
    'a"b\\ \n c && echo hacked | cat > /dev/null #',
    "{b}",
    "-n",
    "",
  ])("gives the program %o as one argument", async (value) => {
    expect(await execute("printf '<%s>' {a} {b}", { a: value, b: "; echo hacked" })).toEqual({
      isOk: true,
      value: `<${value}><; echo hacked>`,
    });
  });

  it("is not run when a value is missing", async () => {
    // Every plain object inherits `toString`, so a lookup without a check for own properties would
    // find a value here.
    await expect(execute("echo {a} {toString}", { a: "1" })).rejects.toThrow(
      'Missing value for "{toString}".',
    );
  });
});

describe("kubectl for a cluster", () => {
  const run = (...args: Parameters<ReturnType<typeof getRun>>) => getRun()(...args);
  // Injects at each call, because `window` is set only once `beforeEach` has run.
  const getRun = () => window.inject(runKubectlInjectionToken, "some-cluster");

  it("answers from main, or with kubectl's own words", async () => {
    expect(await run(["get", "pods"], { input: "text" })).toBe("pods");
    await expect(run(["fail"])).rejects.toThrow(/^not found$/);
    await expect(run(["overflow"])).rejects.toThrow("maxBuffer");
    expect(runs).toEqual([
      ["some-cluster", "get", "pods", "text"],
      ["some-cluster", "fail", undefined],
      ["some-cluster", "overflow", undefined],
    ]);
  });

  it("is ended in main when it is aborted, and not even started after that", async () => {
    const controller = new AbortController();
    const { signal } = controller;
    const reason = new Error("closed");
    const running = run(["wait"], { signal });
    // Waits until kubectl runs in main. An earlier abort could end the request before there was
    // anything to stop.
    await expect.poll(() => runs).toHaveLength(1);
    controller.abort(reason);

    // The very same error object, taken from the caller's own signal.
    await expect(running).rejects.toBe(reason);
    // Polled, since the window rejects at once while main may still be ending kubectl.
    await expect.poll(() => runs).toEqual([["some-cluster", "wait", undefined], "aborted"]);
    await expect(run(["get"], { signal })).rejects.toBe(reason);
    expect(runs).toHaveLength(2);
  });
});
