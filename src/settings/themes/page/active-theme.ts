/*
 * Derives the active theme, its type and the terminal colours from the declared themes, the user's
 * preferences and the system's type. Everything is computed, so a change in one of these sources
 * reaches whoever observes the results without further calls.
 */
import { computed } from "mobx";
import { getInjectable, provide } from "#core/container/injectable.ts";
import {
  type ColorTheme,
  colorThemeInjectable,
  terminalThemeInjectable,
} from "#settings/user-preferences/contracts.ts";
import {
  activeThemeInjectionToken,
  activeThemeTypeInjectable,
  ostrelThemesInjectionToken,
  type Theme,
  type ThemeType,
  xtermColorThemeInjectable,
} from "../contracts.ts";
import { systemThemeConfigurationInjectable } from "./system-theme.ts";

/** A theme that isn't there, or not yet, leaves the user with one that suits the system. */
const chooseTheme = (
  themes: ReadonlyMap<string, Theme>,
  preference: ColorTheme,
  systemThemeType: ThemeType,
) => {
  // Following the system leaves this undefined on purpose, just as an unknown id does, so both
  // take the same fallback below.
  const chosen = preference.matchSystemTheme ? undefined : themes.get(preference.ostrelThemeId);
  const declared = [...themes.values()];

  // With a dark theme A, a light theme B and a preference for a missing id, a light system gets B.
  // If only A were declared, A would be taken in spite of its type. Among several of the right
  // type the first in the map wins.
  return (
    chosen ??
    declared.find(({ type }) => type === systemThemeType) ??
    // Our own themes are always there.
    (declared[0] as Theme)
  );
};

export const activeThemeInjectable = provide(activeThemeInjectionToken, (di) => {
  const themes = di.inject(ostrelThemesInjectionToken);
  const preference = di.inject(colorThemeInjectable);
  const systemThemeType = di.inject(systemThemeConfigurationInjectable);

  return computed(() => chooseTheme(themes.get(), preference.get(), systemThemeType.get()));
});

export const activeThemeType = getInjectable({
  id: "active-theme-type",
  injectionToken: activeThemeTypeInjectable,
  instantiate: (di) => {
    const activeTheme = di.inject(activeThemeInjectionToken);

    return computed(() => activeTheme.get().type);
  },
});

export const terminalColorsInjectable = getInjectable({
  id: "terminal-colors",
  injectionToken: xtermColorThemeInjectable,
  instantiate: (di) => {
    const themes = di.inject(ostrelThemesInjectionToken);
    const preference = di.inject(terminalThemeInjectable);
    const activeTheme = di.inject(activeThemeInjectionToken);

    // Matching the active theme and naming one that isn't declared both end at the active theme,
    // so there are always colours to return.
    return computed(() => {
      const chosen = preference.get();
      const theme = chosen.matchOstrelTheme ? undefined : themes.get().get(chosen.themeId);

      return (theme ?? activeTheme.get()).terminalColors;
    });
  },
});
