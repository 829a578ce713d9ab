import { getFeature } from "#core/container/features/feature.ts";

/** The themes, for both processes. */
export const themeFeature = getFeature({
  id: "theme-feature",
  register: () => {},
});
