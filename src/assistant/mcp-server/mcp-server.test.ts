/*
 * Tests the MCP server from the user's setting to the answers that clients get. The application
 * runs in a test container, with mocks for the log and for registering commands, and with a fixed,
 * a failing and a changeable set of tools. A test enables the server first, then connects real MCP
 * clients over in-memory streams by running the command that was registered.
 */
import { PassThrough } from "node:stream";
import { Client } from "@modelcontextprotocol/sdk/client/index.js";
import { StdioServerTransport } from "@modelcontextprotocol/sdk/server/stdio.js";
import { computed, observable, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  CliContext,
  registerCommandInjectionToken,
  unregisterCommandInjectionToken,
} from "#shell/command-line/main/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  getErrorResult,
  getTextResult,
  type McpTool,
  mcpEnabledPersistedInjectionToken,
  mcpToolInjectionToken,
  mcpToolsInjectionToken,
  toggleMcpEnabledInjectionToken,
} from "./contracts.ts";
import { mcpServerMainFeature } from "./main/feature.ts";

/**
 * The answer names the client, which shows that each connection passes its own context to the
 * handler. A text other than the name tells two tools of one name apart.
 */
const getTool = (name: string, text = name): McpTool => ({
  name,
  description: "…",
  handler: async (_input, { clientName }) => getTextResult(`${text} for ${clientName}`),
});

/**
 * Starts an application with its own container and tools for each test, and hands out the switches
 * by which the test changes them.
 */
const start = async () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [mcpServerMainFeature] });
  const isFixedToolDisabled = observable.box(false);
  // A shallow box keeps the tool objects as they are. The server recognises tools by identity, so
  // wrapped copies would look like other tools.
  const live = observable.box<readonly McpTool[]>([], { deep: false });
  di.register(
    getInjectable({
      id: "fixed",
      injectionToken: mcpToolInjectionToken,
      instantiate: () => ({
        ...getTool("fixed"),
        isDisabled: computed(() => isFixedToolDisabled.get()),
      }),
    }),
    getInjectable({
      id: "failing",
      injectionToken: mcpToolInjectionToken,
      instantiate: () => ({
        ...getTool("failing"),
        handler: async () => {
          throw new Error("boom");
        },
      }),
    }),
    getInjectable({
      id: "live",
      injectionToken: mcpToolsInjectionToken,
      instantiate: () => computed(() => live.get()),
    }),
  );
  const logError = getOverrideOf(di, logErrorInjectionToken);
  const register = getOverrideOf(di, registerCommandInjectionToken);
  const unregister = getOverrideOf(di, unregisterCommandInjectionToken);
  await di.inject(startApplicationInjectionToken)();
  // Closing is tied to the end of the test, so it also happens when an expectation fails.
  onTestFinished(di.inject(closeApplicationInjectionToken));

  // Plays the command-line client for one MCP client. It takes the command from the last call of
  // the mocked register, so the server must have been enabled before.
  const connect = async (name: string) => {
    const [input, output] = [new PassThrough(), new PassThrough()];
    const context = new CliContext([], {}, {}, "/", {
      in: input,
      out: output,
      err: new PassThrough(),
    });
    // This is not awaited, because the promise settles only when the connection is over. Tests
    // wait for it through the returned value.
    const ended = register.mock.lastCall?.[0].run(context);
    const client = new Client({ name, version: "1" });
    // The other side speaks the same way.
    await client.connect(new StdioServerTransport(output, input));

    return {
      ended,
      end: () => input.end(),
      list: async () => (await client.listTools()).tools.map((tool) => tool.name),
      call: async (tool: string, input_ = {}) => client.callTool({ name: tool, arguments: input_ }),
    };
  };

  return { di, isFixedToolDisabled, live, logError, register, unregister, connect };
};

/**
 * Switches the server on from its initial state, which is off, and makes sure that the command was
 * registered.
 */
const enable = async ({ di, register }: Awaited<ReturnType<typeof start>>) => {
  // Nothing can be toggled before it is known what the user has chosen.
  await di.inject(mcpEnabledPersistedInjectionToken).promise();
  di.inject(toggleMcpEnabledInjectionToken)();
  expect(register).toHaveBeenCalled();
};

it("is there for the command-line client while the user wants it", async () => {
  const application = await start();
  const { di, register, unregister } = application;
  expect(register).not.toHaveBeenCalled();

  await enable(application);
  // The second toggle turns the setting off again, which must withdraw the command once and by its
  // name.
  di.inject(toggleMcpEnabledInjectionToken)();
  expect(unregister).toHaveBeenCalledExactlyOnceWith("mcp-server");
});

it("serves several clients, who see at once which tools come and go", async () => {
  const application = await start();
  const { live, logError, connect, isFixedToolDisabled } = application;
  await enable(application);
  const changing = getTool("changing");
  const setLive = (...tools: readonly McpTool[]) => runInAction(() => live.set(tools));
  setLive(changing);
  const [anna, ben] = [await connect("anna"), await connect("ben")];

  // The list follows the order of registration: fixed tools when the server is made, then the
  // changing ones.
  expect(await anna.list()).toEqual(["ping", "fixed", "failing", "changing"]);
  expect(await ben.call("ping", { message: "x" })).toEqual(getTextResult("pong: x"));
  expect(await anna.call("changing")).toEqual(getTextResult("changing for anna"));
  expect(await ben.call("changing")).toEqual(getTextResult("changing for ben"));
  expect(await ben.call("failing")).toEqual(getErrorResult("Tool error: boom"));
  // The failing tool has just logged its error, which would spoil the count below.
  logError.mockClear();

  // This one claims a name that a fixed tool holds, so both servers must refuse it and go on
  // answering with "fixed".
  const taken = getTool("fixed", "wrong");
  setLive(getTool("changing", "changed"), taken);
  // The refused tool is offered a second time as the same object, which must not be logged again.
  // Two servers thus give two entries, not four.
  setLive(...live.get(), getTool("late"));
  expect(await anna.call("changing")).toEqual(getTextResult("changed for anna"));
  expect(await anna.call("fixed")).toEqual(getTextResult("fixed for anna"));
  expect(await anna.list()).toContain("late");
  // Once for each client.
  expect(logError.mock.calls).toHaveLength(2);
  expect(logError).toHaveBeenCalledWith(
    expect.stringMatching(/^\[MCP\] tool "fixed" was left out/),
  );

  // An empty set takes away the changing tools, while the fixed ones and the connection stay.
  setLive();
  expect(await ben.list()).toEqual(["ping", "fixed", "failing"]);

  anna.end();
  // Ending the input is enough to let the command finish. Ben's connection is not touched by it.
  await anna.ended;
  // A change to a fixed tool closes the server instead of updating it, so Ben's command ends by
  // itself and only a new connection sees the shorter list.
  runInAction(() => isFixedToolDisabled.set(true));
  await ben.ended;
  expect(await (await connect("ben")).list()).toEqual(["ping", "failing"]);
});
