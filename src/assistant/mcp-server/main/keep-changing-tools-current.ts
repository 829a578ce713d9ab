/*
 * Mirrors an observable set of tools into one running MCP server. A MobX reaction gathers the
 * enabled tools of all sources, then takes away what is gone and adds what is new. Tools are told
 * apart by object, not by name, so a new object under an old name replaces the old one. The maps
 * belong to one server, and the returned disposer ends the reaction but leaves the registered
 * tools in place.
 */
import type { McpServer, RegisteredTool } from "@modelcontextprotocol/sdk/server/mcp.js";
import { reaction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { type McpTool, mcpToolsInjectionToken } from "../contracts.ts";
import { registerMcpTool } from "./register-mcp-tool.ts";

/** Adds the tools that come and go to a server, and takes them away again, until it is told to stop. */
export const keepChangingMcpToolsCurrentInjectable = make(
  "keep-changing-mcp-tools-current",
  (di) => {
    const logError = di.inject(logErrorInjectionToken);
    const sources = di.inject(computedInjectManyInjectionToken)(mcpToolsInjectionToken);

    return (server: McpServer): Disposer => {
      const registered = new Map<string, { tool: McpTool; handle: RegisteredTool }>();
      // Remembers tools that were refused, so that a tool refused again at the next change is
      // logged once and not each time.
      const leftOut = new Set<McpTool>();

      const leaveOut = (tool: McpTool, reason: string) => {
        if (!leftOut.has(tool)) {
          leftOut.add(tool);
          logError(`[MCP] tool "${tool.name}" was left out: ${reason}`);
        }
      };

      const add = (tool: McpTool) => {
        const present = registered.get(tool.name);

        if (present?.tool === tool) {
          return;
        }

        if (present) {
          leaveOut(tool, "another tool of the same name is there already");
          return;
        }

        try {
          // A name held by a fixed tool is not in the map, so that clash shows only as an error
          // thrown here.
          registered.set(tool.name, { tool, handle: registerMcpTool(server, tool, logError) });
          leftOut.delete(tool);
        } catch (error) {
          leaveOut(tool, String(error));
        }
      };

      return reaction(
        () =>
          sources
            .get()
            .flatMap((tools) => tools.get())
            .filter(({ isDisabled }) => !isDisabled?.get()),
        (tools) => {
          const current = new Set(tools);

          // Removal comes before adding. When "changing" is replaced by another object of that
          // name, the name must be free before the new one is registered.
          for (const [name, { tool, handle }] of registered) {
            if (!current.has(tool)) {
              handle.remove();
              registered.delete(name);
            }
          }

          // Forgetting tools that are gone lets them be logged anew if they return and are refused
          // again.
          for (const tool of leftOut) {
            if (!current.has(tool)) {
              leftOut.delete(tool);
            }
          }

          tools.forEach(add);
        },
        { fireImmediately: true },
      );
    };
  },
);
