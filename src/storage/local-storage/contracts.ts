import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** Resolves once what windows have stored for their features is there. */
export const initializationOfLocalStorageInjectionToken = getInjectionToken2<() => Promise<void>>({
  id: "initialization-of-local-storage",
  cardinality: "one",
})();
