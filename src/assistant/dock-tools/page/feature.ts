/*
 * Defines two features for the page, one for requests that fill docks and one for requests that
 * navigate, on top of a base that only this module can name. The base registers what both need:
 * connecting, the lookup of kinds and the queue for each cluster. The listeners themselves belong
 * to the two exported features, so a channel is only heard once its feature is registered.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubeResourceNavigationFeature } from "#resources/tabs/navigation/page/feature.ts";
import { terminalDockTabFeature } from "#terminal/cluster-terminals/page/feature.ts";
import { podLogsFeature } from "#terminal/pod-logs/page/feature.ts";
import { createResourceTabFeature } from "#workspace/create-resource/page/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { editResourceTabFeature } from "#workspace/edit-resource/page/feature.ts";
import { dockToolsActionsContractsFeature } from "../feature.ts";
import * as connect from "./connect.ts";
import * as dockListeners from "./dock-listeners.ts";
import * as editResource from "./edit-resource.ts";
import * as findKind from "./find-kind.ts";
import * as getListener from "./get-listener.ts";
import * as navigationListeners from "./navigation-listeners.ts";
import * as terminals from "./terminals.ts";

/**
 * Both exported features depend on this one instead of registering its modules themselves, so a
 * dock request and a navigation request for the same cluster go through the same queue.
 */
const listeningFeature = getFeature({
  id: "listening-to-ai-tools-of-clusters",
  // A module added here becomes available to both features; one that only docks or only navigation
  // need belongs further down.
  register: (di) => registerInjectablesFromModules(di, [connect, findKind, getListener]),
  dependencies: [
    clusterStateFeature,
    dockToolsActionsContractsFeature,
    kubeResourceFeature,
    loggerFeature,
    messagingFeature,
  ],
});

/** Puts into the docks of clusters what AI tools ask for. */
export const dockToolActionsRendererFeature = getFeature({
  id: "dock-tool-actions-renderer",
  // The listeners resolve the injectables for editing and terminals when a request arrives, so
  // these three modules have to be registered together.
  register: (di) => registerInjectablesFromModules(di, [dockListeners, editResource, terminals]),
  dependencies: [
    clusterScopedDockViewFeature,
    createResourceTabFeature,
    editResourceTabFeature,
    listeningFeature,
    podLogsFeature,
    terminalDockTabFeature,
  ],
});

/** Takes the user to the objects of a cluster for AI tools. */
export const mcpNavigationToolsRendererFeature = getFeature({
  id: "mcp-navigation-tools-renderer",
  register: (di) => registerInjectablesFromModules(di, [navigationListeners]),
  dependencies: [kubeObjectDetailsPanelFeature, kubeResourceNavigationFeature, listeningFeature],
});
