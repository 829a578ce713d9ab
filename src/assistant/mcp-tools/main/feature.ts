import { dockToolActionsMainFeature } from "#assistant/dock-tools/main/feature.ts";
import { mcpServerFeature } from "#assistant/mcp-server/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { clusterManagerMainFeature } from "#kube/connection/main/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { prometheusMainFeature } from "#metrics/prometheus/main/feature.ts";
import * as askPrometheus from "./ask-prometheus.ts";
import * as callClusters from "./call-clusters.ts";
import * as clusterTools from "./cluster-tools.ts";
import * as kubectlTool from "./kubectl-tool.ts";
import * as prometheusTools from "./prometheus-tools.ts";
import * as windowTools from "./window-tools.ts";

/** Lets MCP clients read clusters with kubectl. */
export const mcpKubernetesToolsFeature = getFeature({
  id: "mcp-kubernetes-tools",
  register: (di) => registerInjectablesFromModules(di, [callClusters, clusterTools, kubectlTool]),
  dependencies: [
    clusterCommonFeature,
    clusterKubectlFeature,
    clusterManagerMainFeature,
    clusterSourceFeature,
    loggerFeature,
    mcpServerFeature,
    tellingTelemetryFeature,
  ],
});

/** Lets MCP clients ask the Prometheus of a cluster. */
export const mcpPrometheusToolsFeature = getFeature({
  id: "mcp-prometheus-tools",
  register: (di) => registerInjectablesFromModules(di, [askPrometheus, prometheusTools]),
  dependencies: [
    internalProxyFeature,
    loggerFeature,
    mcpKubernetesToolsFeature,
    mcpServerFeature,
    prometheusMainFeature,
  ],
});

/** Lets MCP clients put terminals, logs, editors and views of a cluster in front of the user. */
export const mcpWindowToolsFeature = getFeature({
  id: "mcp-window-tools",
  register: (di) => registerInjectablesFromModules(di, [windowTools]),
  dependencies: [
    clusterCommonFeature,
    dockToolActionsMainFeature,
    loggerFeature,
    mcpKubernetesToolsFeature,
    mcpServerFeature,
  ],
});
