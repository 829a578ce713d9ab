import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { createHttpServerInjectable } from "./http-server.ts";
import { getOpenIdClientStateInjectable } from "./identity-server.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverrideForFunction(createHttpServerInjectable),
    getGlobalOverride(getOpenIdClientStateInjectable, () => () => "some-state"),
  ],
});
