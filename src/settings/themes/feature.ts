/*
 * Registers the dark theme, the light theme and the collection that holds the declared themes.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { ostrelDarkThemeInjectable } from "./dark-theme.ts";
import { ostrelLightThemeInjectable } from "./light-theme.ts";
import { ostrelThemesInjectable } from "./themes.ts";

/** The themes, for both processes. */
export const themeFeature = getFeature({
  id: "theme-feature",
  // Both themes fill the same token, so each one added here becomes another choice for the user.
  register: (di) =>
    di.register(ostrelDarkThemeInjectable, ostrelLightThemeInjectable, ostrelThemesInjectable),
});
