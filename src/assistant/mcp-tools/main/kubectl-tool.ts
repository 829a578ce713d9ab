/*
 * Provides the MCP tool that runs kubectl against a cluster and gives back what it prints. A
 * command passes several gates in order: the cluster has to be known, the command must not be
 * refused as one that changes something, and no argument may hold a shell operator. Only then is
 * the cluster connected and kubectl run. Logs are cut to their newest lines; other output is
 * passed on whole. Each gate answers with an error result, which ends the call.
 */
import * as z from "zod";
import {
  getErrorResult,
  getMcpTool,
  getTextResult,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import {
  getKubectlRefusal,
  readWithKubectl,
  shellOperators,
} from "#assistant/read-only-kubectl/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  ensureConnectedInjectable,
  findClusterInjectable,
  tellOfCallInjectable,
  text,
} from "./call-clusters.ts";
import { keepNewestLines } from "./keep-newest-lines.ts";

export const mcpKubectlToolInjectable = getInjectable({
  id: "mcp-tool-kubectl",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) => {
    const logInfo = di.inject(logInfoInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const tellOfCall = di.inject(tellOfCallInjectable);

    return getMcpTool({
      name: "kubectl",
      description:
        "Run readonly kubectl commands against a cluster. Only read operations are allowed (get, describe, logs, top, etc). Mutations are blocked. The cluster must be connected first via connect-cluster. Output is truncated at 64 KB. Prefer plain text for broad listings and use -o json only for specific resources. Use -n <namespace>, -l <label>=<value>, or specific resource names to narrow queries.",
      truncationHint:
        "Narrow your query with -n <namespace>, -l <label>=<value>, or specific resource names.",
      inputSchema: {
        clusterId: text("The ID of the cluster to run the command against. Required."),
        command: z
          .array(z.string())
          .min(1)
          .describe(
            'The kubectl command arguments as an array. E.g. ["get", "pods", "-n", "default"]. Only readonly commands are allowed — mutations are blocked.',
          ),
      },
      handler: async ({ clusterId, command }, { signal }) => {
        // The schema asks for at least one argument, so the default is there for the type. Only
        // the first argument counts as the verb, for telemetry as for the treatment of logs.
        const [verb = ""] = command;
        const written = command.join(" ");
        logInfo(`[MCP] kubectl: executing command [${written}] on cluster ${clusterId}`);
        const cluster = di.inject(findClusterInjectable)(clusterId);

        if (!cluster) {
          logError(`[MCP] kubectl: cluster not found: ${clusterId}`);

          return getErrorResult(`Cluster not found: ${clusterId}`);
        }

        // A refusal is the text for the client; without one the command goes on. The log names the
        // verb alone at this point.
        const refusal = getKubectlRefusal(command);

        if (refusal) {
          logError(`[MCP] kubectl: blocked command "${verb}" on cluster ${clusterId}`);

          return getErrorResult(refusal);
        }

        // Each argument is tested by itself, so ["get", "pods", "-l", "app=web;ls"] is turned down
        // for the semicolon in its last one.
        if (command.some((argument) => shellOperators.test(argument))) {
          logError(`[MCP] kubectl: blocked shell operators in command on cluster ${clusterId}`);

          return getErrorResult(
            "Shell operators (|, &, ;, <, >, `, $, \\) are not allowed in arguments.",
          );
        }

        // Connecting comes after the gates, so a refused command never causes a connection. A
        // cluster that is already connected passes straight through.
        try {
          await di.inject(ensureConnectedInjectable)(clusterId);
        } catch (error) {
          return getErrorResult(`Failed to connect to cluster "${cluster.name}": ${error}`);
        }

        try {
          const execKubectl = await di.inject(execKubectlForClusterInjectionToken, clusterId);
          // What runs is the args that readWithKubectl hands to the callback, which need not equal
          // the command. The signal goes along, so that kubectl can be stopped when the client
          // cancels the call.
          const output = await readWithKubectl(command, (args) =>
            execKubectl({ args, options: { signal } }),
          );
          logInfo(`[MCP] kubectl: command [${written}] succeeded on cluster ${clusterId}`);
          // Only calls that got as far as running kubectl are counted, here or in the catch below.
          // An unknown cluster, a refusal or a failed connection is not.
          tellOfCall({ tool: "kubectl", verb, success: true });

          // For a log the end matters most, so it is shortened here before the general limit on
          // output can cut that end off.
          return getTextResult(verb === "logs" ? keepNewestLines(output) : output);
        } catch (error) {
          logError(`[MCP] kubectl: command [${written}] failed on cluster ${clusterId}: ${error}`);
          tellOfCall({ tool: "kubectl", verb, success: false });

          return getErrorResult(`kubectl failed: ${error}`);
        }
      },
    });
  },
});
