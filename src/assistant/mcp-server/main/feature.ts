/*
 * Joins the parts that serve MCP clients from the main side: the command, the making of a server,
 * the ping tool, the upkeep of changing tools and the run of a connection. The command starts a
 * run, and a run makes a server of its own and keeps its tools current. The dependencies bring the
 * logging, telemetry, version, setting and command-line contracts that these parts inject.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { mcpServerFeature } from "../feature.ts";
import * as command from "./command.ts";
import * as createMcpServer from "./create-mcp-server.ts";
import * as keepChangingToolsCurrent from "./keep-changing-tools-current.ts";
import * as pingTool from "./ping-tool.ts";
import * as runMcpServer from "./run-mcp-server.ts";

/** Serves MCP clients, which start the command-line client for it. */
export const mcpServerMainFeature = getFeature({
  id: "mcp-server-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      command,
      createMcpServer,
      keepChangingToolsCurrent,
      pingTool,
      runMcpServer,
    ]),
  dependencies: [
    loggerFeature,
    mcpServerFeature,
    ostrelCliMainFeature,
    tellingTelemetryFeature,
    varsFeature,
  ],
});
