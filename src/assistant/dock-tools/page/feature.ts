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
import * as editResource from "./edit-resource.ts";
import * as findKind from "./find-kind.ts";
import * as listeners from "./listeners.ts";
import * as terminals from "./terminals.ts";

/** Puts in front of the user what AI tools ask for: in the docks of clusters, and in their views. */
export const dockToolActionsRendererFeature = getFeature({
  id: "dock-tool-actions-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [editResource, findKind, listeners, terminals]),
  dependencies: [
    clusterScopedDockViewFeature,
    clusterStateFeature,
    createResourceTabFeature,
    dockToolsActionsContractsFeature,
    editResourceTabFeature,
    kubeObjectDetailsPanelFeature,
    kubeResourceFeature,
    kubeResourceNavigationFeature,
    loggerFeature,
    messagingFeature,
    podLogsFeature,
    terminalDockTabFeature,
  ],
});
