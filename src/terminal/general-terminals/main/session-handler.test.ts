/*
 * Drives the session handler with the messages that windows send, and checks what it sends back
 * and which sessions it keeps. Real shells run in real pseudo terminals, so what a shell writes is
 * polled for instead of being read at once. Each test starts with a new handler, an empty map of
 * sessions and an empty list of messages; the helpers send to one session and read from that list.
 */
import { spawn } from "@lydell/node-pty";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { varsMainFeature } from "#core/platform/main/feature.ts";
import { endProgramTreeInjectionToken } from "#storage/child-processes/main/contracts.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import { findObstacleInjectionToken } from "#terminal/pseudo-terminals/main/contracts.ts";
import { pseudoTerminalsFeature } from "#terminal/pseudo-terminals/main/feature.ts";
import type { MessageToMain, MessageToWindows } from "../channels.ts";
import { createTerminalSessionHandler, type TerminalSession } from "./session-handler.ts";
import { cleanUpTerminalSessions } from "./sessions.ts";

const logger = { error: vi.fn(), warn: vi.fn(), info: vi.fn(), debug: vi.fn(), silly: vi.fn() };

let handle: (message: MessageToMain) => Promise<void>;
let messages: MessageToWindows[];
let sessions: Map<string, TerminalSession>;

beforeEach(() => {
  const di = createContainer("main");
  registerFeature(di, execMainFeature, varsMainFeature, pseudoTerminalsFeature);
  runAllTestUtilityRunnables(di);
  di.permitSideEffects();
  messages = [];
  sessions = new Map();
  handle = createTerminalSessionHandler({
    spawnPty: (command, args, options) =>
      spawn(command, [...args], { ...options, env: { ...options.env } }),
    endProgramTree: di.inject(endProgramTreeInjectionToken),
    findObstacle: di.inject(findObstacleInjectionToken),
    sessions,
    // Commands such as sh and cat are looked up in these two folders, whatever the PATH of the
    // test run is.
    buildEnv: () => ({ PATH: "/usr/bin:/bin" }),
    initializedSessions: new Set(),
    sendToRenderer: (message) => messages.push(message),
    logger,
  });
  // Kills the shells that a test leaves running and gives them up to 2000 ms to end. Sessions that
  // the test has closed are no longer in the map.
  onTestFinished(() => cleanUpTerminalSessions({ sessions, timeoutMs: 2_000, logger })());
});

/**
 * The two lists of arguments print different words, "first" and "again", so the output tells which
 * of them a shell was started with. The cat that follows keeps the shell alive and writes back
 * what is typed.
 */
const open = (changed: Partial<Extract<MessageToMain, { type: "open" }>> = {}) =>
  handle({
    type: "open",
    tabId: "session",
    cols: 80,
    rows: 30,
    shell: "sh",
    startupArgs: ["-c", "echo first; exec cat"],
    resumeArgs: ["-c", "echo again; exec cat"],
    ...changed,
  });

const type = (data: string) =>
  handle({
    type: "forward",
    tabId: "session",
    message: { type: TerminalChannels.STDIN, data },
  });

/**
 * Joins the pieces, since a shell's text may be split over several messages, and skips whatever
 * isn't output.
 */
const getOutput = () =>
  messages
    .map((message) =>
      message.type === "terminal-message" && message.message.type === TerminalChannels.STDOUT
        ? message.message.data
        : "",
    )
    .join("");

const getExits = () => messages.filter((message) => message.type === "exit").length;

it("comes back to a shell that runs, with what it has written meanwhile", async () => {
  await open();
  await expect.poll(getOutput).toContain("first");

  await handle({ type: "leave", tabId: "session" });
  await type("meanwhile\r");
  // Leaves cat time to answer, so that missing text means it was held back and not merely late.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(getOutput()).not.toContain("meanwhile");

  await open();
  await expect.poll(getOutput).toContain("meanwhile");
  // A second shell would have been started with the resumeArgs and have printed this.
  expect(getOutput()).not.toContain("again");
});

it("gives a shell to another page once the first has left it, with what that had drawn", async () => {
  await open();
  await expect.poll(getOutput).toContain("first");

  await open();
  // The first page still reads, so the second open only announces the takeover. The output changes
  // hands at the "leave" below.
  expect(messages.at(-1)).toEqual({ type: "taken", tabId: "session" });
  await handle({ type: "leave", tabId: "session", screen: "the screen so far" });
  await type("more\r");

  await expect.poll(getOutput).toMatch(/first\s+the screen so far.*more/s);
});

it("gives a shell to another page also when the first says nothing any more", async () => {
  await open();
  await expect.poll(getOutput).toContain("first");
  // Drops the CONNECTED of the first open, so the one awaited below has to come from the second.
  // As nobody leaves here, the handler's timer of 1000 ms brings it.
  messages.length = 0;

  await open();
  await expect
    .poll(() => messages)
    .toContainEqual(expect.objectContaining({ message: { type: TerminalChannels.CONNECTED } }));
  await type("more\r");

  await expect.poll(getOutput).toContain("more");
});

it("starts a shell that has ended by its other arguments, until the session is closed", async () => {
  await open();
  // Ctrl+D ends the input of cat, which has taken the shell's place by exec, so the terminal's
  // program exits.
  await type("\x04");
  await expect.poll(getExits).toBe(1);

  await open();
  await expect.poll(getOutput).toContain("again");

  // Closing also forgets that the session had a shell, hence "first" again and not "again".
  await handle({ type: "close", tabId: "session" });
  messages.length = 0;
  await open();
  await expect.poll(getOutput).toContain("first");
});

it("tells nothing of a shell whose place another one has taken", async () => {
  await open();
  await expect.poll(getOutput).toContain("first");
  await handle({ type: "close", tabId: "session" });
  await open({ startupArgs: ["-c", "echo second; exec cat"] });

  await expect.poll(getOutput).toContain("second");
  // Gives a late exit of the first shell time to turn up. It must not be reported, as it would
  // look like the end of the second.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect([getExits(), sessions.size]).toEqual([0, 1]);
});

it.each([
  [{ shell: "no-such-shell" }, 'There is no program "no-such-shell"'],
  [{ shell: "/etc/passwd" }, 'There is no program "/etc/passwd"'],
  [{ cwd: "/no/such/folder" }, 'There is no folder "/no/such/folder"'],
])("says why a shell can't start: %j", async (changed, reason) => {
  await open(changed);

  // Needs no polling: the reason and the exit are sent before the open resolves, without any shell
  // having been spawned.
  expect(getOutput()).toContain(reason);
  expect([getExits(), sessions.size]).toEqual([1, 0]);
});

it("has programs draw their screen anew", async () => {
  // Prints rows and columns at each change of size. A shell runs its trap only once the current
  // command is done, hence the short sleeps.
  await open({ startupArgs: ["-c", "trap 'stty size' WINCH; while :; do sleep 0.02; done"] });
  await new Promise((resolve) => setTimeout(resolve, 100));

  await handle({ type: "repaint", tabId: "session" });

  await expect.poll(getOutput).toMatch(/29 80\s+30 80/);
});

it("ends what doesn't care for the end of its terminal, where nothing is to outlive that", async () => {
  // The shell ignores HUP, and setsid puts the sleep into a session of its own, so the hang-up of
  // the terminal ends neither of them.
  const command = "trap '' HUP; setsid sleep 1000 & echo program $!; wait";
  await open({ startupArgs: ["-c", command], endsAll: true });
  await expect.poll(getOutput).toMatch(/program \d+/);
  const program = Number(/program (\d+)/.exec(getOutput())?.[1]);
  const isRunning = () => {
    try {
      // Signal 0 isn't delivered. It only checks that the process exists, and throws if it
      // doesn't.
      return process.kill(program, 0);
    } catch {
      return false;
    }
  };
  expect(isRunning()).toBe(true);

  await handle({ type: "close", tabId: "session" });

  await expect.poll(isRunning).toBe(false);
});
