import { getFeature } from "#core/container/features/feature.ts";
import { initializationOfLocalStorageInjectable } from "./initialization.ts";

/** For features that wait for local storage, in whatever process they are. */
export const localStorageFeature = getFeature({
  id: "local-storage",
  register: (di) => di.register(initializationOfLocalStorageInjectable),
});
