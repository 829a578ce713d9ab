/*
 * Groups the MCP tools into four features, each naming the modules it registers and the features
 * it depends on. The one for Kubernetes is the base: it registers the shared helpers that find,
 * connect and count, as well as the check for objects, and the other three depend on it to have
 * them. The two for the window share one list of dependencies.
 */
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
import * as dockTools from "./dock-tools.ts";
import * as expectObject from "./expect-object.ts";
import * as kubectlTool from "./kubectl-tool.ts";
import * as navigationTools from "./navigation-tools.ts";
import * as prometheusTools from "./prometheus-tools.ts";

/** Lets MCP clients read clusters with kubectl. */
export const mcpKubernetesToolsFeature = getFeature({
  id: "mcp-kubernetes-tools",
  // The helpers are registered here and nowhere else in these features. Moving callClusters or
  // expectObject out would leave the tools of the other features without what they inject.
  register: (di) =>
    registerInjectablesFromModules(di, [callClusters, clusterTools, expectObject, kubectlTool]),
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
  // The module askPrometheus is listed for the fetch function it makes, which the handlers inject.
  // The tools built with its factory belong to the modules that call it.
  register: (di) => registerInjectablesFromModules(di, [askPrometheus, prometheusTools]),
  dependencies: [
    internalProxyFeature,
    loggerFeature,
    mcpKubernetesToolsFeature,
    mcpServerFeature,
    prometheusMainFeature,
  ],
});

/**
 * A dependency added here reaches both the dock tools and the navigation tools. The Kubernetes
 * tools are in it for the helpers that the handler of a window tool injects.
 */
const dependenciesOfWindowTools = [
  clusterCommonFeature,
  dockToolActionsMainFeature,
  loggerFeature,
  mcpKubernetesToolsFeature,
  mcpServerFeature,
];

/** Lets MCP clients put terminals, logs and editors in front of the user. */
export const mcpDockToolsMainFeature = getFeature({
  id: "mcp-dock-tools-main",
  // The module with the window tool factory is not listed, as it exports that factory and two
  // arguments, but no injectable of its own.
  register: (di) => registerInjectablesFromModules(di, [dockTools]),
  dependencies: dependenciesOfWindowTools,
});

/** Lets MCP clients take the user to the objects of a cluster. */
export const mcpNavigationToolsMainFeature = getFeature({
  id: "mcp-navigation-tools-main",
  register: (di) => registerInjectablesFromModules(di, [navigationTools]),
  dependencies: dependenciesOfWindowTools,
});
