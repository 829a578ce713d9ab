/*
 * Gathers the modules of this folder into one feature that the container can take as a whole. The
 * modules come in as namespaces, so an injectable can be added to one of them without a change
 * here. Their injectables find one another through the container: the installer, for example,
 * injects the journal, the listeners and the globals instead of being handed them. The
 * dependencies name the features of the application on which the modules build, such as logging,
 * timers and window messages.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import { extensionRuntimeFeature } from "../feature.ts";
import * as activityJournal from "./activity-journal.ts";
import * as errorAttribution from "./error-attribution.ts";
import * as errorNotices from "./error-notices.ts";
import * as eventListeners from "./event-listeners.ts";
import * as globals from "./globals.ts";
import * as guard from "./guard.ts";
import * as installAsFeature from "./install-as-feature.ts";
import * as installEverywhere from "./install-everywhere.ts";
import * as installExtension from "./install-extension.ts";
import * as installations from "./installations.ts";
import * as internalTier from "./internal-tier.ts";
import * as loadHostPackages from "./load-host-packages.ts";
import * as logInstallation from "./log-installation.ts";
import * as manifest from "./manifest.ts";
import * as registerFeatures from "./register-features.ts";
import * as rememberedNames from "./remembered-names.ts";
import * as reportMisbehaviour from "./report-misbehaviour.tsx";
import * as requireFunction from "./require-function.ts";
import * as status from "./status.ts";
import * as uninstallExtension from "./uninstall-extension.ts";
import * as windowFailures from "./window-failures.ts";

/** Runs extensions in this window. */
export const dynamicFeaturesFeature = getFeature({
  id: "dynamic-features",
  // A module has to be in this list for this feature to register its injectables. That a sibling
  // imports it is not enough: `guard` imports injectables from `manifest` and `installations`, but
  // uses them as keys to ask the container, which has to know them by then.
  register: (di) =>
    registerInjectablesFromModules(di, [
      activityJournal,
      errorAttribution,
      errorNotices,
      eventListeners,
      globals,
      guard,
      installAsFeature,
      installEverywhere,
      installExtension,
      installations,
      internalTier,
      loadHostPackages,
      logInstallation,
      manifest,
      registerFeatures,
      rememberedNames,
      reportMisbehaviour,
      requireFunction,
      status,
      uninstallExtension,
      windowFailures,
    ]),
  dependencies: [
    appPathsFeature,
    electronRendererFeature,
    extensionRuntimeFeature,
    fsFeature,
    loggerFeature,
    notificationsFeature,
    reactApplicationFeature,
    tellingTelemetryFeature,
    timersFeature,
    utilityFeature,
    varsFeature,
    windowMessagingRendererFeature,
  ],
});
