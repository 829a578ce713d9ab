/*
 * Builds MCP tools that have the application window open or fill something. A tool's ask function
 * turns the input into either a request with texts for log and answer, or a refusal. The handler
 * then makes sure that the object named in the request exists, runs the action, and translates its
 * outcome for the client. The check comes before the action, so that a wrong name yields an error
 * instead of an empty view.
 */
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
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { findClusterInjectable, tellOfCallInjectable, text } from "./call-clusters.ts";
import { type ExpectedObject, expectObjectInjectable } from "./expect-object.ts";

// What puts something in front of the user

export const clusterIdArgument = text("The ID of the cluster");

export const resourceTypeArgument = text(
  "The plural resource type name (e.g. 'pods', 'deployments', 'services')",
);

/** It stands before what kubectl has written. */
const commandLine = /^Command failed: .*\n/;

/** What a request may name. */
type Named = {
  readonly clusterId: string;
  readonly resourceType?: string;
  readonly resourceName?: string;
  readonly podName?: string | undefined;
  readonly namespace?: string | undefined;
  readonly containerName?: string | undefined;
};

/**
 * Derives what must exist from the names in a request. A pod name wins and brings its container
 * along: podName "web" with containerName "nginx" expects the pod "web" with that container.
 * Without one, the resource type counts, with or without a name. A request with neither, such as
 * one for a local shell, expects nothing.
 */
const getExpected = (request: Named): ExpectedObject | undefined => {
  const { resourceType, resourceName, podName, namespace, containerName } = request;

  if (podName) {
    return { resourceType: "pods", name: podName, namespace, container: containerName };
  }

  return resourceType === undefined ? undefined : { resourceType, name: resourceName, namespace };
};

type WindowTool<Shape extends z.ZodRawShape, Request> = {
  readonly name: string;
  readonly description: string;
  readonly inputSchema: Shape;
  /**
   * Request is inferred from this action alone; NoInfer below keeps the return value of ask from
   * widening it, so a request that doesn't fit the action fails to compile.
   */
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
export const getWindowToolInjectable = <Shape extends z.ZodRawShape, Request extends Named>({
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
        handler: async (input, { signal }) => {
          const asked = ask(input);

          // A refusal ends the call before anything is logged, counted or asked of the cluster.
          if ("refusal" in asked) {
            return getErrorResult(asked.refusal);
          }

          const { request, doing, done } = asked;
          const { clusterId, resourceType } = request;
          const tellOfCall = di.inject(tellOfCallInjectable);
          di.inject(logInfoInjectionToken)(`[MCP] ${tool.name}: ${doing} in cluster ${clusterId}`);
          const expected = getExpected(request);

          // An unknown cluster skips the check, since there is nothing to connect to. The action
          // still runs, and its outcome gives the client the answer.
          if (expected && di.inject(findClusterInjectable)(clusterId)) {
            try {
              await di.inject(expectObjectInjectable)(clusterId, expected, signal);
            } catch (error) {
              tellOfCall({ tool: tool.name, success: false });

              // For "Command failed: kubectl get ..." followed by a line from the server, just the
              // server's line is left. The pattern is tied to the start, so other errors stay as
              // they are.
              return getErrorResult(
                `Nothing was opened: ${formatUnknownError(error).replace(commandLine, "")}`,
              );
            }
          }

          const outcome = await getAction(di)(request);

          if (outcome.isOk) {
            // The ID that is counted is read from the metadata of the cluster, not taken from the
            // request.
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

          // Whatever error is not about the window ends here and is told as a missing cluster. A
          // further kind of error in the action would need its own branch above.
          di.inject(logErrorInjectionToken)(`[MCP] ${tool.name}: cluster not found: ${clusterId}`);

          return getErrorResult(`Cluster not found: ${clusterId}`);
        },
      }),
  });
