/*
 * Registers what main adds to the shared application feature. That one is a dependency because,
 * for one, `startMainProcessInjectable` injects its `startOrTellInjectable`. Unlike there, the
 * injectables are listed one by one, so a new one in this folder has to be added to the list in
 * `register` as well.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import { applicationFeature } from "../feature.ts";
import { closingOfApplicationInjectable } from "./close-on-quit.ts";
import { startMainProcessInjectable } from "./start-main-process.ts";
import { startElectronApplicationInjectable } from "./start-once-shell-is-ready.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";
import {
  applicationHasLoadedChannelListenerInjectable,
  processEnvironmentInjectable,
} from "./tell-windows-when-loaded.ts";

/** Lets main start with the desktop shell, and close as the user quits. */
export const applicationFeatureForElectronMain = getFeature({
  id: "application-for-electron-main",
  register: (di) =>
    di.register(
      startElectronApplicationInjectable,
      startMainProcessInjectable,
      closingOfApplicationInjectable,
      processEnvironmentInjectable,
      applicationHasLoadedChannelListenerInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [applicationFeature, runManyFeature],
});
