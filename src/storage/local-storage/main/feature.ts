import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { initializationOfLocalStorageInjectionToken } from "../contracts.ts";
import { localStorageFeature } from "../feature.ts";

const initializationOfLocalStorageInjectable = getInjectable({
  id: "initialization-of-local-storage",
  injectionToken: initializationOfLocalStorageInjectionToken,
  instantiate: async () => {},
});

/** Main has no local storage, so that there is nothing to wait for. */
export const localStorageFeatureForMain = getFeature({
  id: "local-storage-for-main",
  register: (di) => di.register(initializationOfLocalStorageInjectable),
  dependencies: [localStorageFeature],
});
