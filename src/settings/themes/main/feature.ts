import { getFeature } from "#core/container/features/feature.ts";
import { themeFeature } from "../feature.ts";

/** Tells windows whether the system is dark or light. */
export const themeMainFeature = getFeature({
  id: "theme-main-feature",
  register: () => {},
  dependencies: [themeFeature],
});
