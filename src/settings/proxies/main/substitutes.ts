import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { loadProxyScriptInjectable } from "./load-proxy-script.ts";
import { readSystemProxyInjectable } from "./system-proxy.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(readSystemProxyInjectable, () => async () => undefined),
    getGlobalOverrideForFunction(loadProxyScriptInjectable),
  ],
});
