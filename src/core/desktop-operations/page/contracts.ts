import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** Loads this window's page anew. */
export const reloadWindowInjectionToken = getInjectionToken2<() => () => void>({
  id: "reload-window",
  cardinality: "one",
})();
