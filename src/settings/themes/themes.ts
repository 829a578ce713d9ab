import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { ostrelThemeDeclarationInjectionToken, ostrelThemesInjectionToken } from "./contracts.ts";

export const ostrelThemesInjectable = getInjectable({
  id: "ostrel-themes",
  injectionToken: ostrelThemesInjectionToken,
  instantiate: (di) => {
    const themes = di.inject(computedInjectManyInjectionToken)(
      ostrelThemeDeclarationInjectionToken,
    );

    return computed(() => new Map(themes.get().map((theme) => [theme.id, theme])));
  },
});
