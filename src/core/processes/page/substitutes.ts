/*
 * Lets tests run the page feature without a main process. The wait for main ends at once and
 * leaves the environment as it is, and no stylesheets are put into the page. The page services are
 * a local set that is not connected to anything. window.test.tsx does not run these substitutes,
 * because it tests the wait and the stylesheets themselves.
 */
import {
  getGlobalOverride,
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { applyStylesheetsInjectable } from "./apply-stylesheets.ts";
import { waitUntilMainHasLoadedInjectable } from "./start-once-main-has-loaded.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(waitUntilMainHasLoadedInjectable, () => async () => {}),
    getGlobalOverride(applyStylesheetsInjectable, () => ({ run: () => {} })),
  ],
  defaultOverrides: [
    registerDefaultTestDouble(pageServicesInjectionToken, () => () => createServices<Peer>()),
  ],
});
