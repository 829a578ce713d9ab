import { getFeature } from "#core/container/features/feature.ts";
import { initializationOfLocalStorageInjectable } from "./initialization.ts";

/** The promise of local storage, for features that wait for it in whatever process they are. */
export const localStorageFeature = getFeature({
  id: "local-storage",
  register: (di) => di.register(initializationOfLocalStorageInjectable),
});
