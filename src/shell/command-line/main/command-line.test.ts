/*
 * Runs the client from its source in child processes, against applications that live in the test's
 * own process and listen on a real socket in a temporary folder. `start` sets up such an
 * application, `call` and `run` start the client with the same socket in its environment, and
 * `ask` speaks plain HTTP to it. They share `path`, which is read at the moment of use, so a test
 * that wants another path sets it before `start`. Every application that `start` opens is closed
 * after the test, before the folder goes.
 */
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { chmod, mkdir, mkdtemp, readdir, rm, stat } from "node:fs/promises";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { dirname, join, resolve } from "node:path";
import { text } from "node:stream/consumers";
import { computed } from "mobx";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { cliSocketInjectionToken } from "../contracts.ts";
import {
  type CliCommand,
  type CliContext,
  registerCommandInjectionToken,
  unregisterCommandInjectionToken,
} from "./contracts.ts";
import { ostrelCliMainFeature } from "./feature.ts";
import { startSocketServerInjectable } from "./serving.ts";

/**
 * Relative to the working directory, so a test that starts the client elsewhere has to resolve it
 * first.
 */
const client = ["programs/ostrel-cli/ostrel-cli.ts"];

describe("the command-line client", () => {
  let folder: string;
  let path: string;
  // One entry for each application started. A test may have closed its application already, so
  // closing has to bear a second call.
  let close: (() => Promise<void>)[];

  beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), "ostrel-cli-"));
    path = join(folder, ".k8sostrel/cli.sock");
    close = [];
  });

  afterEach(async () => {
    // First, so that closing and the next test don't depend on faked timers when a test fails
    // midway.
    vi.useRealTimers();
    await Promise.all(close.map((end) => end()));
    await rm(folder, { recursive: true });
  });

  const start = async () => {
    const di = getMainDiForUnitTesting({ additionalFeatures: [ostrelCliMainFeature] });
    di.permitSideEffects();
    // Without this the application would start with the substitute that opens no socket, and no
    // client could reach it.
    di.unoverride(startSocketServerInjectable);
    di.override(cliSocketInjectionToken, () =>
      computed(() => ({ path, address: `unix://${path}` })),
    );
    const logError = getOverrideOf(di, logErrorInjectionToken);
    close.push(di.inject(closeApplicationInjectionToken));
    await di.inject(startApplicationInjectionToken)();

    return {
      di,
      logError,
      // The options come last, so they can replace the defaults, as `flags` does in the first
      // test.
      register: (use: string, run: CliCommand["run"], options: Partial<CliCommand> = {}) =>
        di.inject(registerCommandInjectionToken)({
          use,
          run,
          short: "Does something",
          long: "Does something, and more.",
          flags: [],
          ...options,
        }),
    };
  };

  // Has to be asynchronous: the application answers from this process, and `spawnSync` would block
  // it while the client waits for the answer. MOOD is there to show that the client's environment
  // reaches the command.
  const call = (...args: readonly string[]) =>
    spawn(process.execPath, [...client, ...args], {
      env: { ...process.env, OSTREL_CLI_API_SOCKET: `unix://${path}`, MOOD: "good" },
    });

  const run = async (args: readonly string[], input = "") => {
    const program = call(...args);
    program.stdin.end(input);
    // Reads both outputs while it waits for the exit. A client whose output nobody reads could get
    // stuck on a full pipe and never exit.
    const [[code], output, errors] = await Promise.all([
      once(program, "exit"),
      text(program.stdout),
      text(program.stderr),
    ]);

    return { code, output, errors };
  };

  it("runs a command in the application, with its own standard streams", async () => {
    const { register } = await start();
    // More than a pipe usually holds at once, so the input travels in several pieces. The command
    // returns it in two halves of 100,000, which shows that order and length survive.
    const long = "x".repeat(200_000);
    await register(
      "repeat <word>",
      async ({ args, flags, env, cwd, stdin, stdout, stderr }) => {
        stdout.write(JSON.stringify({ args, flags, mood: env.MOOD, cwd }));
        stderr.write("so far so good");
        const input = await text(stdin);
        stdout.write(input.slice(0, 100_000));
        stdout.write(input.slice(100_000));
      },
      { flags: [{ name: "loud", type: "boolean", description: "Shouts" }] },
    );

    expect(await run(["repeat", "hello", "--loud"], long)).toEqual({
      code: 0,
      output: `{"args":["hello"],"flags":{"loud":true},"mood":"good","cwd":"${process.cwd()}"}${long}`,
      errors: "so far so good",
    });
  });

  it("runs a command for who stands in a folder that has been removed", async () => {
    const { register } = await start();
    await register("get-token", async ({ stdout }) => void stdout.write("token"));
    const removed = join(folder, "removed");
    await mkdir(removed);

    // The shell removes the folder it stands in and then becomes the client, for which
    // `process.cwd()` throws. The second "sh" is the script's `$0`, so `$@` begins with the path
    // of Node. The client's path is made absolute because a relative one leads nowhere from a
    // removed folder.
    const program = spawn(
      "sh",
      ["-c", `rmdir "$PWD"; exec "$@"`, "sh", process.execPath, resolve(...client), "get-token"],
      { cwd: removed, env: { ...process.env, OSTREL_CLI_API_SOCKET: path } },
    );

    expect(await text(program.stdout)).toBe("token");
  });

  it("tells what there is to run, and what is wrong with a call", async () => {
    const { di, register, logError } = await start();
    const fail = async () => {
      throw new Error("signed out");
    };
    await register("get-token <account-id>", fail, { short: "Gets a token" });
    await register("secret-server", fail, { hidden: true, silenceUsage: true });
    await register("gone", fail);
    // Takes the bare name, while registering takes the whole `use`. Here both are the same, as
    // "gone" has no arguments.
    di.inject(unregisterCommandInjectionToken)("gone");
    // Neither the hidden command nor the unregistered one is listed, though the hidden one can
    // still be called.
    const help = "Usage: ostrel <command>\n\nCommands:\n  get-token <account-id>  Gets a token\n";

    expect(await run([])).toEqual({ code: 0, output: help, errors: "" });
    expect(await run(["gone"])).toEqual({
      code: 1,
      output: "",
      errors: `Unknown command "gone"\n${help}`,
    });
    expect(await run(["get-token", "--help"])).toEqual({
      code: 0,
      output: "Does something, and more.\n\nUsage: ostrel get-token <account-id>\n",
      errors: "",
    });
    // The dot matches no line break, so the pattern allows a single line: the usage must not
    // follow when `silenceUsage` is set.
    expect(await run(["secret-server", "--fast"])).toMatchObject({
      code: 1,
      errors: expect.stringMatching(/^Unknown option '--fast'.*\n$/),
    });
    // Wrong calls are the caller's matter and stay out of the application's log.
    expect(logError).not.toHaveBeenCalled();

    // The command rejects without having written anything, so the client learns no more than the
    // exit code, and the reason goes to the log.
    expect(await run(["get-token", "1"])).toEqual({ code: 1, output: "", errors: "" });
    expect(logError).toHaveBeenCalledOnce();
  });

  it("says so when there is no application", async () => {
    expect(await run(["get-token"])).toEqual({
      code: 1,
      output: "",
      errors: "Ostrel does not answer. Is it running?\n",
    });
  });

  it("leaves the application when it ends, or when it no longer answers", async () => {
    // Faked before the start, so that the interval of the pings is created with it. Other timers
    // stay real, as the sockets and the child processes need time to pass.
    vi.useFakeTimers({ toFake: ["setInterval"] });
    const { register } = await start();
    const running = new Map<string, CliContext>();
    await register("wait <name>", async (context) => {
      const [name = ""] = context.args;
      running.set(name, context);
      // Leaving does two things, it emits "abort" and ends the input. Waiting for both means that
      // a name disappears from `running` only when both have happened.
      await Promise.all([once(context, "abort"), text(context.stdin)]);
      running.delete(name);
    });
    const killed = call("wait", "killed");
    const stopped = call("wait", "stopped");
    const lively = call("wait", "lively");
    await expect.poll(() => running.size).toBe(3);

    // The system closes the connection of a killed process, so this one is noticed without any
    // ping.
    killed.kill("SIGKILL");
    await expect.poll(() => running.has("killed")).toBe(false);

    // A stopped process keeps its connection open but answers nothing, which only the pings can
    // reveal.
    stopped.kill("SIGSTOP");
    // The first tick sends a ping, and the next one ends whoever has not answered by then.
    vi.advanceTimersByTime(5_000);
    // Who has got this has answered the ping before, and the application has heard that by its next answer.
    running.get("lively")?.stdout.write("still there?");
    await once(lively.stdout, "data");
    await ask("GET", "/");
    // One unanswered ping is not enough to be cut off.
    expect(running.size).toBe(2);
    vi.advanceTimersByTime(5_000);
    await expect.poll(() => [...running.keys()]).toEqual(["lively"]);

    // A stopped process would not act on SIGTERM before it continues, but SIGKILL ends it as it
    // is.
    stopped.kill("SIGKILL");
    lively.kill();
  });

  // Expects JSON in every answer, errors included, and gives the status code with the parsed body.
  const ask = async (method: string, route: string, body = "") => {
    const asking = request({ socketPath: path, method, path: route }).end(body);
    const [response] = await once(asking, "response");

    return [response.statusCode, JSON.parse(await text(response))];
  };

  it("is not the only one to be answered", async () => {
    const { di } = await start();
    const sendTelemetry = getOverrideOf(di, sendTelemetryEventInjectionToken);
    const event = { name: "extension", action: "missing-capability" };

    expect(await ask("GET", "/")).toEqual([200, { name: "ostrel cli api" }]);
    // The method counts as well as the path: the same path answers to POST below.
    expect(await ask("GET", "/telemetry")).toEqual([404, { message: "Not Found" }]);
    // Text that is no JSON and JSON of the wrong shape are both refused before an event is sent.
    expect(await ask("POST", "/telemetry", "{")).toMatchObject([400, {}]);
    expect(await ask("POST", "/telemetry", "{}")).toMatchObject([400, {}]);
    expect(sendTelemetry).not.toHaveBeenCalled();
    expect(await ask("POST", "/telemetry", JSON.stringify(event))).toEqual([200, {}]);
    expect(sendTelemetry).toHaveBeenCalledExactlyOnceWith({
      ...event,
      userInteraction: false,
      params: {},
    });

    // The part after the second colon is the path of the request. The server destroys the socket
    // of an upgrade to any path but the one for commands, which the other side sees as a hang-up.
    const other = new WebSocket(`ws+unix:${path}:/other`);
    await expect(once(other, "open")).rejects.toThrow("socket hang up");
  });

  it("reaches the application that came first, and the next one when that has ended", async () => {
    const first = await start();
    // Finds that the first application answers on the path, so it starts without a server of its
    // own and waits.
    const second = await start();
    await first.register("which", async ({ stdout }) => void stdout.write("first"));
    await second.register("which", async ({ stdout }) => void stdout.write("second"));

    expect(await run(["which"])).toMatchObject({ output: "first" });
    await first.di.inject(closeApplicationInjectionToken)();
    // The second application pauses for 0.5 to 1.5 seconds after the first has gone before it
    // tries to take over, so the poll needs more than its usual second. Until then the client gets
    // no output.
    await expect
      .poll(() => run(["which"]), { timeout: 10_000 })
      .toMatchObject({ output: "second" });

    await second.di.inject(closeApplicationInjectionToken)();
    // Neither the socket nor the temporary folder it was created in is left behind.
    expect(await readdir(dirname(path))).toEqual([]);
  });

  it("reaches an application whose user has a home that lies deep", async () => {
    // The folder's name alone has 200 characters, more than the roughly 100 bytes that the address
    // of a Unix socket can hold, so the full path can't be used to connect.
    path = join(folder, "home".repeat(50), ".k8sostrel/cli.sock");
    const { register } = await start();
    await register("which", async ({ stdout }) => void stdout.write("deep"));

    expect(await run(["which"])).toMatchObject({ output: "deep" });
  });

  it("reaches an application that starts after one that was killed", async () => {
    // The process kills itself as soon as it listens, so nothing removes its socket file. The
    // folder has to exist before, as this server doesn't create it.
    const listen = `require("net").createServer().listen(${JSON.stringify(path)}, () => process.kill(process.pid, "SIGKILL"))`;
    await mkdir(dirname(path));
    spawnSync(process.execPath, ["-e", listen]);
    expect(await readdir(dirname(path))).toEqual(["cli.sock"]);

    const { logError } = await start();

    expect(logError).not.toHaveBeenCalled();
    expect(await ask("GET", "/")).toEqual([200, { name: "ostrel cli api" }]);
  });

  it("keeps reaching an application that took the place of one that hung", async () => {
    const hung = await start();
    // Without its file the first application can't be reached, just as if it hung, although its
    // server still runs. The next one therefore takes the path.
    await rm(path);
    await start();

    // The file there now belongs to the other application. Its inode differs from the one that the
    // first remembers, so closing must leave it alone.
    await hung.di.inject(closeApplicationInjectionToken)();

    expect(await ask("GET", "/")).toEqual([200, { name: "ostrel cli api" }]);
  });

  it("belongs to the user who runs the application", async () => {
    await start();
    // The mask drops the bits for the type of file, which `mode` holds too.
    expect((await stat(path)).mode & 0o777).toBe(0o600);
    expect((await stat(dirname(path))).mode & 0o777).toBe(0o700);

    // Starting a process as another user takes root, so this part is left out for everyone else.
    if (process.getuid?.() === 0) {
      // Opens both folders to everybody, so that nothing but the mode of the socket itself can
      // keep the stranger out. If it could connect, it would exit without printing and the
      // comparison would fail.
      await Promise.all([folder, dirname(path)].map((each) => chmod(each, 0o755)));
      const connect = `require("net").connect(${JSON.stringify(path)}).on("connect", process.exit).on("error", ({ code }) => console.log(code))`;
      const stranger = spawnSync(process.execPath, ["-e", connect], { uid: 65_534, cwd: "/" });
      expect(String(stranger.stdout)).toBe("EACCES\n");
    }
  });
});
