import { randomUUID } from "node:crypto";
import type { McpServer, RegisteredTool } from "@modelcontextprotocol/sdk/server/mcp.js";
import type { Log } from "#core/logging/contracts.ts";
import {
  getErrorResult,
  type McpCallContext,
  type McpTool,
  type McpToolResult,
} from "../contracts.ts";
import { truncateResult } from "./truncate-result.ts";

const connectionIds = new WeakMap<McpServer, string>();

/** The id of the connection that a server is for: each has one client. */
export const connectionIdOf = (server: McpServer): string => {
  const id = connectionIds.get(server) ?? randomUUID();
  connectionIds.set(server, id);

  return id;
};

/** Answers also when the tool fails, and never with more than the client can take. */
export const createSafeHandler =
  (tool: McpTool, getContext: (signal: AbortSignal) => McpCallContext, logError: Log) =>
  async (input: unknown, { signal }: { readonly signal: AbortSignal }): Promise<McpToolResult> => {
    try {
      return truncateResult(await tool.handler(input as never, getContext(signal)), tool);
    } catch (error) {
      logError(`[MCP] tool "${tool.name}" threw an unexpected error: ${error}`);

      return getErrorResult(`Tool error: ${error instanceof Error ? error.message : error}`);
    }
  };

/** Throws when the server has a tool of this name. */
export const registerMcpTool = (
  server: McpServer,
  tool: McpTool,
  logError: Log,
): RegisteredTool => {
  const { name, description, inputSchema } = tool;
  const getContext = (signal: AbortSignal) => ({
    signal,
    connectionId: connectionIdOf(server),
    clientName: server.server.getClientVersion()?.name,
  });
  const handle = createSafeHandler(tool, getContext, logError) as (
    ...call: Parameters<ReturnType<typeof createSafeHandler>>
  ) => Promise<never>;

  return inputSchema
    ? server.registerTool(name, { description, inputSchema }, handle)
    : server.registerTool(name, { description }, (call) => handle(undefined, call));
};
