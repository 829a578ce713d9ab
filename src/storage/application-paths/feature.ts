import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";

/** Names the application's folders. The process tells where they are: its own feature here does. */
export const appPathsFeature = getFeature({
  id: "app-paths",
  register: () => {},
  dependencies: [varsFeature, utilityFeature],
});
