/*
 * Offers a fixed tool with a constant answer, by which a client can tell that its calls reach the
 * server and come back.
 */
import * as z from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { getMcpTool, getTextResult, mcpToolInjectionToken } from "../contracts.ts";

export const mcpPingToolInjectable = getInjectable({
  id: "mcp-tool-ping",
  injectionToken: mcpToolInjectionToken,
  instantiate: () =>
    getMcpTool({
      name: "ping",
      description: "Check that the Ostrel Desktop MCP server is running and responsive.",
      inputSchema: { message: z.string().optional().describe("Optional message to echo back") },
      // An empty message counts as none and gets the bare "pong".
      handler: async ({ message }) => getTextResult(message ? `pong: ${message}` : "pong"),
    }),
});
