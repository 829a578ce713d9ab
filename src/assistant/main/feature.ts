/*
 * Gathers the parts of the assistant that run in the main process under one feature, so that
 * whoever depends on it gets them all: tool driving and publishing, the functions for asking the
 * AI, provider instances, and the MCP server with its tools.
 */
import { askAiFunctionsMainFeature } from "#assistant/ask-ai-functions/main/feature.ts";
import { aiToolDrivingMainFeature } from "#assistant/driving/main/feature.ts";
import { aiToolPublishingMainFeature } from "#assistant/extension-publishing/main/feature.ts";
import { mcpServerMainFeature } from "#assistant/mcp-server/main/feature.ts";
import {
  mcpDockToolsMainFeature,
  mcpKubernetesToolsFeature,
  mcpNavigationToolsMainFeature,
  mcpPrometheusToolsFeature,
} from "#assistant/mcp-tools/main/feature.ts";
import { aiProviderInstancesFeatureForMain } from "#assistant/providers/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The AI assistant, and the AI tools of the user, in the main process. */
export const assistantFeatureForMain = getFeature({
  id: "assistant-for-main",
  // Nothing of its own to register; the feature works through its dependencies alone.
  register: () => {},
  dependencies: [
    aiToolDrivingMainFeature,
    aiToolPublishingMainFeature,
    askAiFunctionsMainFeature,
    aiProviderInstancesFeatureForMain,
    mcpKubernetesToolsFeature,
    mcpPrometheusToolsFeature,
    mcpServerMainFeature,
    mcpDockToolsMainFeature,
    mcpNavigationToolsMainFeature,
  ],
});
