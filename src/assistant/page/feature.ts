import { getFeature } from "#core/container/features/feature.ts";

/** The AI assistant, and the AI tools of the user, in every window. */
export const assistantFeatureForPage = getFeature({
  id: "assistant-for-page",
  register: () => {},
  dependencies: [],
});
