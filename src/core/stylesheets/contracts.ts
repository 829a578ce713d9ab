import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** A stylesheet is in the page while its feature is registered. Its id is unique among all. */
export type Stylesheet = { readonly id: string; readonly css: string };

export const stylesheetInjectionToken = getInjectionToken2<() => Stylesheet>({
  id: "stylesheet",
  cardinality: "zero-or-many",
})();

/** An injectable that contributes the stylesheet while it is registered. */
export const asStylesheet = (stylesheet: Stylesheet) =>
  getInjectable({
    id: `stylesheet-${stylesheet.id}`,
    injectionToken: stylesheetInjectionToken,
    instantiate: () => stylesheet,
  });
