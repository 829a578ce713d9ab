import { getFeature } from "#core/container/features/feature.ts";

/** What views are made of, in every window. */
export const uiFeatureForPage = getFeature({
  id: "ui-for-page",
  register: () => {},
  dependencies: [],
});
