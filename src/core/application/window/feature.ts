/*
 * Registers what a window adds to the shared application feature, from waiting for main to closing
 * with the page. The shared feature is a dependency because, for one, `startWindowInjectable`
 * injects its `startOrTellInjectable`.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { applicationFeature } from "../feature.ts";
import { applyStylesheetsInjectable } from "./apply-stylesheets.ts";
import { closingOfApplicationInjectable } from "./close-with-page.ts";
import { prepareFrameInjectable } from "./prepare-frame.ts";
import {
  startApplicationOnceMainHasLoadedInjectable,
  waitUntilMainHasLoadedInjectable,
} from "./start-once-main-has-loaded.ts";
import { startWindowInjectable } from "./start-window.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";

/** Lets a window start once main has loaded, and close with its page. */
export const applicationElectronRendererFeature = getFeature({
  id: "application-electron-renderer-feature",
  // `closingOfApplicationInjectable` and `testUtilRunnableInjectable` are called like those of
  // main, but come from this folder. Take care which one an import brings in.
  register: (di) =>
    di.register(
      waitUntilMainHasLoadedInjectable,
      startApplicationOnceMainHasLoadedInjectable,
      startWindowInjectable,
      prepareFrameInjectable,
      applyStylesheetsInjectable,
      closingOfApplicationInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [utilityFeature, environmentVariablesFeature, applicationFeature],
});
