import * as z from "zod";
import type { DockToolAction } from "#assistant/dock-tools/contracts.ts";
import {
  getErrorResult,
  getTextResult,
  type McpToolResult,
} from "#assistant/mcp-server/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { getClusterIdSchema, tellOfCallInjectable } from "./call-clusters.ts";

// What puts something in front of the user

export const clusterIdArgument = getClusterIdSchema("The ID of the cluster");

export const text = (description: string) => z.string().describe(description);
export const optionalText = (description: string) => z.string().optional().describe(description);

export const resourceTypeArgument = text(
  "The plural resource type name (e.g. 'pods', 'deployments', 'services')",
);

/** Has the window act, and tells the client what came of it. */
export const askWindowInjectable = make(
  "ask-window-for-mcp-tool",
  (di) =>
    async <Request extends { readonly clusterId: string }>({
      tool,
      action,
      request,
      /** "opening logs for web/nginx" */
      doing,
      done,
      counted = {},
    }: {
      readonly tool: string;
      readonly action: DockToolAction<Request>;
      readonly request: Request;
      readonly doing: string;
      readonly done: string;
      readonly counted?: { readonly resourceType?: string };
    }): Promise<McpToolResult> => {
      const tellOfCall = di.inject(tellOfCallInjectable);
      di.inject(logInfoInjectionToken)(`[MCP] ${tool}: ${doing} in cluster ${request.clusterId}`);
      const outcome = await action(request);

      if (outcome.isOk) {
        tellOfCall({
          tool,
          clusterId: di.inject(clusterMetadataInjectionToken, request.clusterId).get("id"),
          success: true,
          ...counted,
        });

        return getTextResult(done);
      }

      tellOfCall({ tool, success: false, errorKind: outcome.error });

      if (outcome.error === "no-application-window") {
        return getErrorResult("The application window of Ostrel is not open.");
      }

      di.inject(logErrorInjectionToken)(`[MCP] ${tool}: cluster not found: ${request.clusterId}`);

      return getErrorResult(`Cluster not found: ${request.clusterId}`);
    },
);
