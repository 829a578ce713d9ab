/*
 * Bundles the tab, the directives and the message contexts of cluster chats into one feature, and
 * names the features it builds on.
 */
import { aiChatFeature } from "#assistant/chat/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceStateFeature } from "#kube/clusters/appearance/feature.ts";
import { clusterManagerRendererFeature } from "#kube/clusters/connecting/page/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import * as chatTab from "./chat-tab.tsx";
import * as directives from "./directives.ts";
import * as messageContext from "./message-context.ts";

/** A conversation about each cluster, in its dock. */
export const clusterChatFeature = getFeature({
  id: "cluster-ai-chat",
  // Receives whole module namespaces, which hold a module's exports. An injectable in one of these
  // modules has to be exported, or it stays unregistered.
  register: (di) => registerInjectablesFromModules(di, [chatTab, directives, messageContext]),
  dependencies: [
    clusterCommonFeature,
    clusterAppearanceStateFeature,
    clusterManagerRendererFeature,
    aiChatFeature,
    clusterScopedDockViewFeature,
  ],
});
