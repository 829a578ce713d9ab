import { getFeature } from "#core/container/features/feature.ts";

/** Extension packages, and what they may use, in every window. */
export const extensionsFeatureForPage = getFeature({
  id: "extensions-for-page",
  register: () => {},
  dependencies: [],
});
