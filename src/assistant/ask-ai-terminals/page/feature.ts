/*
 * Gathers the modules of this folder into two features. One registers the controls alone and needs
 * only the switch; the other registers the remaining modules, and names the first among its
 * dependencies along with the docks, terminals, tools and links that its modules build on.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { clusterChatFeature } from "#assistant/cluster-chat/page/feature.ts";
import { aiKubeResourceLinksFeature } from "#assistant/links/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { clusterShellEnvRendererFeature } from "#terminal/environment/page/feature.ts";
import { terminalInGeneralRendererFeature } from "#terminal/general-terminals/page/feature.ts";
import { hostShellSpawnRendererFeature } from "#terminal/programs/page/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import * as askAi from "./ask-ai.ts";
import * as contextFiles from "./context-files.ts";
import * as continueExternally from "./continue-externally.ts";
import * as controls from "./controls.tsx";
import * as conversation from "./conversation.tsx";
import * as conversations from "./conversations.ts";
import * as inlineConversations from "./inline-conversations.tsx";
import * as links from "./links.ts";
import * as prepareConversation from "./prepare-conversation.ts";
import * as requestsOfControls from "./requests-of-controls.ts";
import * as tabs from "./tabs.tsx";
import * as topBarButton from "./top-bar-button.tsx";
import * as window from "./window.tsx";

/** Lets users control the conversation of a terminal beside it. */
export const askAiTerminalWindowFeature = getFeature({
  id: "ask-ai-terminal-window",
  // Kept apart from the larger feature, so the controls can be registered where the tabs, menus
  // and listeners of the conversations are not wanted.
  register: (di) => registerInjectablesFromModules(di, [controls]),
  dependencies: [switchFeature],
});

/** Runs the user's AI tool beside the cluster that he asks about. */
export const clusterAiChatFeature = getFeature({
  id: "ask-ai-terminals",
  // Whole modules are passed, so an injectable takes part by being exported from one of them. A
  // new module has to be both imported above and added to this list, or its injectables stay
  // unknown to the container. The imported name "window" hides the global of that name in here.
  register: (di) =>
    registerInjectablesFromModules(di, [
      askAi,
      contextFiles,
      continueExternally,
      conversation,
      conversations,
      inlineConversations,
      links,
      prepareConversation,
      requestsOfControls,
      tabs,
      topBarButton,
      window,
    ]),
  dependencies: [
    aiKubeResourceLinksFeature,
    aiToolsFeature,
    askAiTerminalWindowFeature,
    clusterChatFeature,
    clusterScopedDockViewFeature,
    clusterShellEnvRendererFeature,
    fsWindowFeature,
    hostShellSpawnRendererFeature,
    terminalInGeneralRendererFeature,
  ],
});
