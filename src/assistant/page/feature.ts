/*
 * Ties the parts of the assistant together for a page: chat, providers of models, skills, tools,
 * the MCP server and the application's own functions. It has no injectables of its own, so loading
 * it means loading its dependencies. A part that should be there on a page has to be in this list
 * or be a dependency of something in it.
 */
import { aiActionsFeature } from "#assistant/ai-actions/page/feature.ts";
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { clusterAiChatFeature } from "#assistant/ask-ai-terminals/page/feature.ts";
import { clusterChatFeature } from "#assistant/cluster-chat/page/feature.ts";
import {
  dockToolActionsRendererFeature,
  mcpNavigationToolsRendererFeature,
} from "#assistant/dock-tools/page/feature.ts";
import { aiToolDrivingFeature } from "#assistant/driving/page/feature.ts";
import { aiEngineFeatureForPage } from "#assistant/engine/page/feature.ts";
import { aiProviderForOstrelGptFeature } from "#assistant/hosted-provider/page/feature.ts";
import { aiKubeResourceLinksFeature } from "#assistant/links/page/feature.ts";
import { mcpFeature } from "#assistant/mcp-server/page/feature.ts";
import { askAiOstrelFunctionsFeature } from "#assistant/own-functions/page/feature.ts";
import {
  aiProviderForAnthropicFeature,
  aiProviderForAzureFeature,
  aiProviderForOpenAiCompatibleFeature,
  aiProviderForOpenAiFeature,
} from "#assistant/providers/page/feature.ts";
import {
  aiCustomResourcesSkillFeature,
  aiFetchSkillFeature,
  aiInternetSearchSkillFeature,
  aiTerminalSkillFeature,
  kubernetesAiFeature,
} from "#assistant/skills/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The AI assistant, and the AI tools of the user, in every window. */
export const assistantFeatureForPage = getFeature({
  id: "assistant-for-page",
  // Empty on purpose of the structure: what there is to register comes from the dependencies. Some
  // of these are reached twice, as `aiKubeResourceLinksFeature` is also a dependency of
  // `askAiOstrelFunctionsFeature`, so registering has to cope with a feature that is named more
  // than once.
  register: () => {},
  dependencies: [
    aiToolDrivingFeature,
    aiActionsFeature,
    aiCustomResourcesSkillFeature,
    aiEngineFeatureForPage,
    aiFetchSkillFeature,
    aiInternetSearchSkillFeature,
    aiKubeResourceLinksFeature,
    aiProviderForAnthropicFeature,
    aiProviderForAzureFeature,
    aiProviderForOpenAiCompatibleFeature,
    aiProviderForOpenAiFeature,
    aiProviderForOstrelGptFeature,
    aiTerminalSkillFeature,
    aiToolsFeature,
    askAiOstrelFunctionsFeature,
    clusterAiChatFeature,
    clusterChatFeature,
    dockToolActionsRendererFeature,
    kubernetesAiFeature,
    mcpFeature,
    mcpNavigationToolsRendererFeature,
  ],
});
