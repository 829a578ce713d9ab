import { getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { initializationOfLocalStorageInjectionToken } from "./contracts.ts";

/** Resolves once the application window has loaded what it has stored. No other process has anything. */
export const loadingOfLocalStorageInjectionToken = getInjectionToken2<() => Promise<void>>({
  id: "loading-of-local-storage",
  cardinality: "zero-or-one",
})();

export const initializationOfLocalStorageInjectable = getInjectable2({
  id: "initialization-of-local-storage",
  injectionToken: initializationOfLocalStorageInjectionToken,
  consumptions: [loadingOfLocalStorageInjectionToken],
  instantiate: (di) => {
    const getLoading = di.injectMaybe(loadingOfLocalStorageInjectionToken);

    return async () => getLoading();
  },
});
