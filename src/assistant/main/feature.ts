import { aiProviderInstancesFeatureForMain } from "#assistant/providers/main/feature.ts";
import { aiSkillsFeatureForMain } from "#assistant/skills/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The AI assistant, and the AI tools of the user, in the main process. */
export const assistantFeatureForMain = getFeature({
  id: "assistant-for-main",
  register: () => {},
  dependencies: [aiProviderInstancesFeatureForMain, aiSkillsFeatureForMain],
});
