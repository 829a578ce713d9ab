/*
 * Joins the console and file transports, their silent test substitutes and the handlers of
 * uncaught errors into one feature of the main process. The listed dependencies stand for what
 * these modules inject, such as the folder for logs, messages from windows and a part in graceful
 * close.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import * as console from "./console.ts";
import * as files from "./files.ts";
import * as substitutes from "./substitutes.ts";
import * as uncaughtErrors from "./uncaught-errors.ts";

/** Takes what is logged to the console and to files, also what windows log, and what nothing caught. */
export const loggerFeatureForMain = getFeature({
  id: "logger-feature-for-main",
  // Here `console` is the imported module and hides the global one.
  register: (di) =>
    registerInjectablesFromModules(di, [console, files, substitutes, uncaughtErrors]),
  dependencies: [
    loggerFeature,
    withAutoDisposeFeature,
    varsFeature,
    environmentVariablesMainFeature,
    messagingFeature,
    appPathsFeature,
  ],
});
