/*
 * Builds an MCP server that has its fixed tools but is not connected yet. The library is imported
 * on the first call, the enabled tools are registered one by one, and the outcome goes to the log
 * and to telemetry. The caller connects the server and adds the changing tools.
 */
import type { McpServer } from "@modelcontextprotocol/sdk/server/mcp.js";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { applicationVersionInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { mcpToolInjectionToken } from "../contracts.ts";
import { registerMcpTool } from "./register-mcp-tool.ts";

/** Makes a server for one client, with all tools that don't come and go. */
export const createMcpServerInjectable = make("create-mcp-server", (di) => {
  const logError = di.inject(logErrorInjectionToken);

  return async (): Promise<McpServer> => {
    // Only users of it pay for loading the library.
    const library = await import("@modelcontextprotocol/sdk/server/mcp.js");
    // Whether a tool is disabled is read once here. A later change does not reach this server,
    // which is why the runner closes it then.
    const tools = di
      .injectMany(mcpToolInjectionToken)
      .filter(({ isDisabled }) => !isDisabled?.get());

    const server = new library.McpServer(
      { name: "ostrel-desktop", version: di.inject(applicationVersionInjectionToken) },
      { capabilities: { tools: {} } },
    );

    // Registering throws on a name that is taken, so two fixed tools of one name make the whole
    // creation fail.
    for (const tool of tools) {
      registerMcpTool(server, tool, logError);
    }

    di.inject(logInfoInjectionToken)("[MCP] server created", {
      toolCount: tools.length,
      toolNames: tools.map(({ name }) => name),
    });
    di.inject(tellTelemetryInjectionToken)({
      name: "mcp-server",
      action: "created",
      userInteraction: false,
      params: { toolCount: tools.length },
    });

    return server;
  };
});
