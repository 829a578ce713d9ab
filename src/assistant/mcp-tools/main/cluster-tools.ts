/*
 * Provides the MCP tools that list the known clusters and that connect or disconnect one of them.
 * Listing reads the records and adds the current status of each. Connecting and disconnecting
 * share one builder and differ in the change they ask for and in their wording; the builder looks
 * up the cluster, awaits the change, and reports it to log, telemetry and client.
 */
import {
  getErrorResult,
  getMcpTool,
  getTextResult,
  type McpTool,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  requestClusterActivationInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  clusterRecordStatusInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import { findClusterInjectable, tellOfCallInjectable, text } from "./call-clusters.ts";

export const mcpListClustersToolInjectable = getInjectable({
  id: "mcp-tool-list-clusters",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di): McpTool => ({
    name: "list-clusters",
    description:
      "List all Kubernetes clusters known to Ostrel Desktop with their connection status.",
    // Takes no arguments and connects nothing, so clusters that are offline are listed too, with
    // the status they have at that moment. With no clusters the answer is an empty JSON array.
    handler: async () => {
      const clusters = di.inject(clusterRecordsInjectionToken).get();
      di.inject(logInfoInjectionToken)(
        `[MCP] list-clusters: listing ${clusters.length} cluster(s)`,
      );
      di.inject(tellOfCallInjectable)({ tool: "list-clusters", clusterCount: clusters.length });

      // The fields are picked one by one, so a field added to the records does not reach clients
      // unless it is named here. The id is what the other tools expect as clusterId.
      const listed = clusters.map(({ id, name, contextName, kubeconfigFilePath }) => ({
        id,
        name,
        contextName,
        kubeconfigFilePath,
        connectionStatus: di.inject(clusterRecordStatusInjectionToken, id).get(),
      }));

      return getTextResult(JSON.stringify(listed, undefined, 2));
    },
  }),
});

/** A tool that changes whether a cluster is connected. */
const getConnectionTool = (
  di: Di,
  {
    name,
    description,
    clusterIdDescription,
    change,
    attempted,
    done,
  }: {
    readonly name: string;
    readonly description: string;
    readonly clusterIdDescription: string;
    /**
     * Has to settle once the change is over: resolving is told as success, rejecting as failure.
     */
    readonly change: (clusterId: string) => Promise<void>;
    /** "connect to" */
    readonly attempted: string;
    /** "Connected to" */
    readonly done: string;
  },
) => {
  // These are injected once, when the tool is made, and used by every call of its handler.
  const logInfo = di.inject(logInfoInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const findCluster = di.inject(findClusterInjectable);
  const tellOfCall = di.inject(tellOfCallInjectable);

  return getMcpTool({
    name,
    description,
    inputSchema: { clusterId: text(clusterIdDescription) },
    handler: async ({ clusterId }) => {
      logInfo(`[MCP] ${name}: attempting to ${attempted} cluster ${clusterId}`);
      const cluster = findCluster(clusterId);

      // An unknown ID is logged and answered, but not counted. Looking it up first also gives the
      // later messages a name to show.
      if (!cluster) {
        logError(`[MCP] ${name}: cluster not found: ${clusterId}`);

        return getErrorResult(`Cluster not found: ${clusterId}`);
      }

      try {
        await change(clusterId);
      } catch (error) {
        // Written to follow a verb, so that log and answer can share it: for a cluster "dev" it
        // may read 'to connect to cluster "dev": Error: timeout', after "failed" in the log and
        // "Failed" in the answer.
        const failure = `to ${attempted} cluster "${cluster.name}": ${error}`;
        logError(`[MCP] ${name}: failed ${failure}`);
        tellOfCall({ tool: name, success: false });

        return getErrorResult(`Failed ${failure}`);
      }

      // Stands after the try block, so it is reached only when the change has resolved; the
      // failure branch has returned by then.
      tellOfCall({ tool: name, success: true });

      return getTextResult(`${done} cluster "${cluster.name}" (${clusterId})`);
    },
  });
};

export const mcpConnectClusterToolInjectable = getInjectable({
  id: "mcp-tool-connect-cluster",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getConnectionTool(di, {
      name: "connect-cluster",
      description:
        "Connect to a Kubernetes cluster by its ID. Use list-clusters to find available cluster IDs.",
      clusterIdDescription: "The ID of the cluster to connect to",
      // Asks for activation whatever the status is, unlike the helper that other tools use, which
      // first looks whether the cluster is connected.
      change: (clusterId) => di.inject(requestClusterActivationInjectionToken)({ clusterId }),
      attempted: "connect to",
      done: "Connected to",
    }),
});

export const mcpDisconnectClusterToolInjectable = getInjectable({
  id: "mcp-tool-disconnect-cluster",
  injectionToken: mcpToolInjectionToken,
  instantiate: (di) =>
    getConnectionTool(di, {
      name: "disconnect-cluster",
      description:
        "Disconnect from a Kubernetes cluster by its ID. Use list-clusters to find available cluster IDs.",
      clusterIdDescription: "The ID of the cluster to disconnect from",
      // Deactivation takes the bare ID, where activation takes an object with it.
      change: (clusterId) => di.inject(requestClusterDeactivationInjectionToken)(clusterId),
      attempted: "disconnect from",
      done: "Disconnected from",
    }),
});
