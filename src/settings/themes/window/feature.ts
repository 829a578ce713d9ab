import { getFeature } from "#core/container/features/feature.ts";
import { themeFeature } from "../feature.ts";

/** Keeps the window in the theme that the user wants. */
export const themeRendererFeature = getFeature({
  id: "theme-renderer-feature",
  register: () => {},
  dependencies: [themeFeature],
});

/** Fonts, measures and the look of plain elements. */
export const baseStylesheetsFeature = getFeature({
  id: "base-stylesheets",
  register: () => {},
});
