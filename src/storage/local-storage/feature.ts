import { getFeature } from "#core/container/features/feature.ts";
import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { initializationOfLocalStorageInjectionToken } from "./contracts.ts";

const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(initializationOfLocalStorageInjectionToken, () => async () => {}),
  ],
});

/** For features that wait for local storage or keep something there. */
export const localStorageFeature = getFeature({
  id: "local-storage",
  register: (di) => di.register(testUtilRunnableInjectable),
});
