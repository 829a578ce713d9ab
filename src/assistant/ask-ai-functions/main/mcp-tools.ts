/*
 * Turns the functions that the window offers into MCP tools, and their outcomes into MCP results.
 * The list arrives over a computed channel and is followed from the time the application is
 * loaded. From it a computed list of tools is derived, which reuses the tool of an entry that has
 * not changed. Calling a tool passes its input on to the window together with the identity of the
 * client, and waits for the outcome. When a connection ends, its id is sent on as well.
 */
import { computed, observe } from "mobx";
import * as z from "zod";
import {
  getErrorResult,
  getTextResult,
  type McpCallContext,
  type McpTool,
  type McpToolResult,
  mcpConnectionEndInjectionToken,
  mcpToolsInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import {
  type AskAiFunctionOfferedToMcp,
  type AskAiFunctionOutcome,
  askAiFunctionsOfferedToMcpChannel,
  mcpClientLeftChannel,
} from "#core/ask-ai-functions/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { invokeAskAiFunctionInApplicationWindowInjectionToken } from "../contracts.ts";

const noFunctions: readonly AskAiFunctionOfferedToMcp[] = [];

export const functionsOfferedToMcpInjectable = make("ask-ai-functions-offered-to-mcp", (di) =>
  di.inject(followComputedChannelInjectionToken)({
    channel: askAiFunctionsOfferedToMcpChannel,
    pendingValue: noFunctions,
  })(),
);

/** Clients are told of the tools as soon as they connect. */
export const keepFunctionsOfferedToMcpFollowedInjectable = getInjectable({
  id: "keep-ask-ai-functions-offered-to-mcp-followed",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      try {
        // MobX lets go of a computed value that nothing observes. This empty observer keeps the
        // list alive between reads, and it is not disposed of here.
        observe(di.inject(functionsOfferedToMcpInjectable), noop);
      } catch (error) {
        di.inject(logErrorInjectionToken)(
          "Could not follow the Ask AI functions offered over MCP",
          error,
        );
      }
    },
  }),
});

/** Nobody waits for his turn behind a client that has left. */
export const tellOfMcpClientThatLeftInjectable = getInjectable({
  id: "tell-of-mcp-client-that-left",
  injectionToken: mcpConnectionEndInjectionToken,
  instantiate: (di) => (id: string) =>
    di.inject(sendMessageToChannelInjectionToken)(mcpClientLeftChannel, { id }),
});

/**
 * The default covers an undefined outcome, which stands for a window that did not begin in time or
 * for an aborted call. "returned" does not get here, as resultOf handles it before.
 */
const whyNotRun = (toolName: string, outcome: AskAiFunctionOutcome | undefined): string => {
  switch (outcome?.outcome) {
    case "unknown-function":
      return `The tool "${toolName}" is no longer offered by Ostrel.`;
    case "not-offered":
      return `The tool "${toolName}" is not offered right now.`;
    case "failed":
      return outcome.reason;
    default:
      return "Ostrel did not run the tool. Its window is not open, or Ask AI functions are not available in this Ostrel.";
  }
};

/**
 * A function that returns nothing gives the text "null", since JSON.stringify would give undefined
 * instead of a string for it.
 */
const resultOf = (toolName: string, outcome: AskAiFunctionOutcome | undefined): McpToolResult =>
  outcome?.outcome === "returned"
    ? getTextResult(JSON.stringify(outcome.value ?? null, undefined, 2))
    : getErrorResult(whyNotRun(toolName, outcome));

/** Offers functions to MCP clients. A tool stays the same object as long as its function is described the same. */
export const askAiFunctionsAsMcpToolsInjectable = getInjectable({
  id: "ask-ai-functions-as-mcp-tools",
  injectionToken: mcpToolsInjectionToken,
  instantiate: (di) => {
    const invoke = di.inject(invokeAskAiFunctionInApplicationWindowInjectionToken);
    const offered = di.inject(functionsOfferedToMcpInjectable);
    // Kept between runs of the computed below, by the JSON text of the entry that a tool was made
    // from.
    let tools: ReadonlyMap<string, McpTool> = new Map();

    const toMcpTool = ({
      functionId,
      toolName,
      ownerName,
      description,
      inputDescription,
      outputDescription,
    }: AskAiFunctionOfferedToMcp): McpTool => ({
      name: toolName,
      description: [
        `${ownerName}: ${description.trim()}`,
        `Input: ${inputDescription.trim()}`,
        `Output: ${outputDescription.trim()}`,
      ].join("\n\n"),
      inputSchema: z.looseObject({}),
      // No conversation is passed on, so the window treats the caller as one outside of
      // conversations. The input schema lets through any object, and the function's own schema is
      // checked only in the window. Wrong input therefore comes back as a "failed" outcome with a
      // reason that the client can read.
      handler: async (input, { connectionId, clientName = "", signal }: McpCallContext) =>
        resultOf(
          toolName,
          await invoke(
            { functionId, input, mcpClient: { id: connectionId, name: clientName } },
            signal,
          ),
        ),
    });

    return computed(() => {
      // The map is built anew from the current entries, so tools that are no longer offered drop
      // out. If one of three descriptions changes, two tools stay the same objects and one is new.
      // An entry that goes away and comes back later also gets a new tool.
      tools = new Map(
        offered.get().map((entry) => {
          const text = JSON.stringify(entry);

          return [text, tools.get(text) ?? toMcpTool(entry)];
        }),
      );

      return [...tools.values()];
    });
  },
});
