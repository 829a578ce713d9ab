/*
 * Replaces, for tests, what main would ask of the operating system: readiness, folders, switches,
 * locale, links, dialogs and events. Most overrides give fixed, harmless answers, so code that
 * depends on them runs without a desktop.
 */
import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import {
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogInjectionToken,
  showFileSaveDialogInjectionToken,
} from "../contracts.ts";
import { namedFoldersInjectable } from "./before-start.ts";
import {
  getCommandLineSwitchInjectable,
  getCurrentLocaleInjectable,
  onOpenUrlInjectable,
  onPowerResumeInjectable,
  shouldStartHiddenInjectable,
  whenReadyInjectable,
} from "./contracts.ts";

/**
 * In each override the outer function makes the service and the next one is the service itself.
 * The two listeners have a third level, as subscribing must return a function that ends the
 * subscription. Their events never come by themselves, so a test of what follows a resume or an
 * opened address has to override them again.
 */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(whenReadyInjectable, () => async () => {}),
    getGlobalOverride(namedFoldersInjectable, () =>
      createNamedFolders("Ostrel", { HOME: "/home/some-user" }),
    ),
    getGlobalOverride(getCommandLineSwitchInjectable, () => () => ""),
    getGlobalOverride(shouldStartHiddenInjectable, () => () => false),
    getGlobalOverride(getCurrentLocaleInjectable, () => () => "en-US"),
    getGlobalOverride(openLinkInBrowserInjectionToken, () => async () => {}),
    getGlobalOverride(bringApplicationToFrontInjectionToken, () => () => {}),
    getGlobalOverride(onOpenUrlInjectable, () => () => () => {}),
    getGlobalOverride(onPowerResumeInjectable, () => () => () => {}),
    getGlobalOverrideForFunction(openPathPickingDialogInjectionToken),
    getGlobalOverrideForFunction(showFileSaveDialogInjectionToken),
  ],
});
