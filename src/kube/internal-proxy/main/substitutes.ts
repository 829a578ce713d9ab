/*
 * Builds a runnable for tests that overrides three injectables: the proxy's user becomes a fixed
 * pair of credentials, and neither serving clusters nor testing the connection does anything when
 * run.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { proxyUserInjectable } from "./login.ts";
import { serveClustersInjectable } from "./router.ts";
import { testProxyInjectable } from "./test-proxy.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(proxyUserInjectable, () => () => ({
      username: "ostrel",
      password: "password",
    })),
    getGlobalOverride(serveClustersInjectable, () => ({ run: noop })),
    getGlobalOverride(testProxyInjectable, () => ({ run: noop })),
  ],
});
