/*
 * Gathers the features that charts and their legend rely on, so that registering this one is
 * enough to render them.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { themeRendererFeature } from "#settings/themes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { statusBrickFeature } from "#ui/components/indicators/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";

/** The services that charts draw with. */
export const chartFeature = getFeature({
  id: "chart-feature",
  // Charts are plain components that put nothing into the container themselves; all comes from the
  // dependencies.
  register: () => {},
  dependencies: [
    elementComponentFeature,
    statusBrickFeature,
    themeRendererFeature,
    userPreferencesFeature,
  ],
});
