/*
 * Gathers the declared themes into a map by id, for whoever looks one up.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { ostrelThemeDeclarationInjectionToken, ostrelThemesInjectionToken } from "./contracts.ts";

export const ostrelThemesInjectable = provide(ostrelThemesInjectionToken, (di) => {
  const themes = di.inject(computedInjectManyInjectionToken)(ostrelThemeDeclarationInjectionToken);

  // Computed anew when a declaration is added later. Of two themes with the same id, the later one
  // stays.
  return computed(() => new Map(themes.get().map((theme) => [theme.id, theme])));
});
