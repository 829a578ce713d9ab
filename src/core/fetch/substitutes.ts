import {
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { fetchInjectionToken, legacyFetchInjectable } from "./contracts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverrideForFunction(fetchInjectionToken),
    getGlobalOverrideForFunction(legacyFetchInjectable),
  ],
});
