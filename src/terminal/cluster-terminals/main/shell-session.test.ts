/*
 * Runs real shells behind a real web socket server and plays the part of the page's terminal.
 * Before each test a fresh container and server are made; openTerminal then connects a client,
 * creates a session on the server's end and starts sh in it. All terminals use the tab "tab" of
 * the cluster "prod", so a second one within a test meets whatever shell the first has left
 * running. Most checks poll the collected output, since shells answer in their own time.
 */
import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { spawn } from "@lydell/node-pty";
import { runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { WebSocket, WebSocketServer } from "ws";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";
import {
  type SpawnPty,
  spawnPtyInjectionToken,
} from "#terminal/pseudo-terminals/main/contracts.ts";
import { shellSessionsMainFeature } from "./feature.ts";
import { runningShellsInjectable } from "./running-shells.ts";
import { createShellSessionInjectable } from "./shell-session.ts";

let di: Container;
let server: WebSocketServer;

beforeEach(async () => {
  di = createContainer("main");
  registerFeature(di, shellSessionsMainFeature);
  runAllTestUtilityRunnables(di);
  // The real node-pty is used, with args and env copied because the session passes them on as
  // read-only values.
  di.override(
    spawnPtyInjectionToken,
    async (): Promise<SpawnPty> => (command, args, options) =>
      spawn(command, [...args], { ...options, env: { ...options.env } }),
  );
  // A lost connection spares the shell as long as the cluster isn't "disconnected", so the status
  // is set to something else here.
  runInAction(() => di.inject(clusterConnectionStatusInjectionToken, "prod").set("access-granted"));
  // Port 0 lets the system pick a free one, which openTerminal reads from the server's address.
  server = new WebSocketServer({ port: 0 });
  await once(server, "listening");
  // Shells that survive their connection on purpose would outlive the test without this.
  onTestFinished(() => {
    for (const { pty } of di.inject(runningShellsInjectable).values()) {
      pty.kill();
    }

    server.close();
  });
});

/** Does what the terminal of a tab does. */
const openTerminal = async ({ dispose = () => {}, goesWhileOpening = false } = {}) => {
  const terminal = new WebSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`);
  const [[websocket]] = (await Promise.all([
    once(server, "connection"),
    once(terminal, "open"),
  ])) as unknown as [[WebSocket]];
  // Output counts the STDOUT frames alone. CONNECTED arrives just when a shell is resumed, so
  // isConnected tells a resumed shell from a new one.
  const state = { output: "", isConnected: false };
  terminal.on("message", (data) => {
    const frame = JSON.parse(data.toString()) as TerminalMessage;
    state.isConnected ||= frame.type === TerminalChannels.CONNECTED;
    state.output += frame.type === TerminalChannels.STDOUT ? frame.data : "";
  });
  const session = di.inject(createShellSessionInjectable)({
    websocket,
    clusterId: "prod",
    dockTabId: "tab",
    shellType: "local",
    ensuredKubectl: { pathToKubectl: "/kubectl", directoryForInitScripts: "/init" },
  });

  const send = (frame: TerminalMessage) => terminal.send(JSON.stringify(frame));
  // Sent before there is a shell, as real terminals do. Waiting for the message on the server's
  // side makes sure the session has kept 97 by 13 before the program starts.
  send({ type: TerminalChannels.RESIZE, data: { width: 97, height: 13 } });
  await once(websocket, "message");

  if (goesWhileOpening) {
    // Pretends the connection was lost with code 1006, though the socket stays open. The test that
    // asks for this must therefore terminate it itself.
    websocket.emit("close", 1006);
  }

  await session.openShellProcess(
    "/bin/sh",
    ["-c", "PS1='$ ' exec sh"],
    { PATH: "/usr/bin:/bin" },
    { disposeWithProcess: dispose },
  );

  return {
    state,
    terminal,
    type: (line: string) => send({ type: TerminalChannels.STDIN, data: `${line}\r` }),
    send,
  };
};

const isRunning = () => di.inject(runningShellsInjectable).size > 0;

it("goes on with the same shell after the connection was lost, and misses nothing", async () => {
  const first = await openTerminal();
  first.type("mine=yes; sleep 0.3; echo meanwhile");
  await expect.poll(() => first.state.output).toContain("sleep");
  // Cutting the connection without a closing handshake gives the server code 1006. The wait of 600
  // ms outlasts the sleep of 0.3 s, so "meanwhile" is printed while nobody is connected.
  first.terminal.terminate();
  await new Promise((resolve) => setTimeout(resolve, 600));

  const second = await openTerminal();
  second.type("echo [$mine]");

  // The variable proves that it is the same shell, and "meanwhile" at the very start that the
  // missed output comes first and nothing older is repeated.
  await expect.poll(() => second.state.output).toContain("[yes]");
  expect(second.state).toMatchObject({
    isConnected: true,
    output: expect.stringMatching(/^meanwhile\r\n/),
  });
});

it("ends the shell with its terminal", async () => {
  const { terminal } = await openTerminal();
  expect(isRunning()).toBe(true);

  // Closing without a code reaches the server as 1005, which doesn't count as an accident, so the
  // shell is killed.
  terminal.close();

  await expect.poll(isRunning).toBe(false);
});

it("closes the terminal with its shell, at once unless the user should read why", async () => {
  const { terminal, type } = await openTerminal();
  type("exit 0");
  const [code] = await once(terminal, "close");
  expect(code).toBe(1000);

  const failing = await openTerminal();
  failing.type("exit 2");
  await expect.poll(() => failing.state.output).toContain("auto-close in 15 seconds");
  expect(failing.terminal.readyState).toBe(WebSocket.OPEN);
});

it("starts nothing for a terminal that has gone meanwhile", async () => {
  let hasDisposed = false;
  const { terminal } = await openTerminal({
    dispose: () => {
      hasDisposed = true;
    },
    goesWhileOpening: true,
  });

  // What was prepared for the program has to be cleaned up even though it never started.
  expect([isRunning(), hasDisposed]).toEqual([false, true]);
  terminal.terminate();
});

it("has programs know the terminal's size, and wait until it has drawn", async () => {
  const { state, send, type } = await openTerminal();
  type("stty size");
  // stty prints rows before columns, so a width of 97 and a height of 13 read "13 97".
  await expect.poll(() => state.output).toContain("13 97");
  send({ type: TerminalChannels.RESIZE, data: { width: 98, height: 14 } });
  type("stty size");
  await expect.poll(() => state.output).toContain("14 98");

  // An endless flood of output, none of which is reported as drawn. Two equal lengths 200 ms apart
  // show that the shell is being held back.
  type("yes 0123456789012345678901234567890123456789");
  await expect.poll(() => state.output.length).toBeGreaterThan(500_000);
  await new Promise((resolve) => setTimeout(resolve, 200));
  const before = state.output.length;
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(state.output.length).toBe(before);

  // Reporting all characters received so far as drawn lets the output flow again.
  send({ type: TerminalChannels.DRAWN, data: before });
  await expect.poll(() => state.output.length).toBeGreaterThan(before);
});
