import type * as z from "zod";
import type { DockToolAction } from "#assistant/dock-tools/contracts.ts";
import {
  getErrorResult,
  getMcpTool,
  getTextResult,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { tellOfCallInjectable, text } from "./call-clusters.ts";

// What puts something in front of the user

export const clusterIdArgument = text("The ID of the cluster");

export const resourceTypeArgument = text(
  "The plural resource type name (e.g. 'pods', 'deployments', 'services')",
);

type WindowTool<Shape extends z.ZodRawShape, Request> = {
  readonly name: string;
  readonly description: string;
  readonly inputSchema: Shape;
  readonly getAction: (di: Di) => DockToolAction<Request>;
  /** What the window is to do, or why it is not asked. */
  readonly ask: (input: z.output<z.ZodObject<Shape>>) =>
    | {
        readonly request: NoInfer<Request>;
        /** "opening logs for web/nginx" */
        readonly doing: string;
        readonly done: string;
      }
    | { readonly refusal: string };
};

/** A tool that has the window act, and tells the client what came of it. */
export const getWindowToolInjectable = <
  Shape extends z.ZodRawShape,
  Request extends { readonly clusterId: string; readonly resourceType?: string },
>({
  getAction,
  ask,
  ...tool
}: WindowTool<Shape, Request>) =>
  getInjectable({
    id: `mcp-tool-${tool.name}`,
    injectionToken: mcpToolInjectionToken,
    instantiate: (di) =>
      getMcpTool({
        ...tool,
        handler: async (input) => {
          const asked = ask(input);

          if ("refusal" in asked) {
            return getErrorResult(asked.refusal);
          }

          const { request, doing, done } = asked;
          const { clusterId, resourceType } = request;
          const tellOfCall = di.inject(tellOfCallInjectable);
          di.inject(logInfoInjectionToken)(`[MCP] ${tool.name}: ${doing} in cluster ${clusterId}`);
          const outcome = await getAction(di)(request);

          if (outcome.isOk) {
            tellOfCall({
              tool: tool.name,
              clusterId: di.inject(clusterMetadataInjectionToken, clusterId).get("id"),
              success: true,
              ...(resourceType !== undefined && { resourceType }),
            });

            return getTextResult(done);
          }

          tellOfCall({ tool: tool.name, success: false, errorKind: outcome.error });

          if (outcome.error === "no-application-window") {
            return getErrorResult("The application window of Ostrel is not open.");
          }

          di.inject(logErrorInjectionToken)(`[MCP] ${tool.name}: cluster not found: ${clusterId}`);

          return getErrorResult(`Cluster not found: ${clusterId}`);
        },
      }),
  });
