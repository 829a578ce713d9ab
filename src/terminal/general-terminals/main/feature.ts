/*
 * Bundles the injectables of the sessions module into one feature for the main process. It names
 * the features that these draw on, such as messaging for the windows' requests, persisted state
 * for the sessions started before, and pseudo terminals for the shells.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { pseudoTerminalsFeature } from "#terminal/pseudo-terminals/main/feature.ts";
import * as sessions from "./sessions.ts";

/** Runs the shells of the terminals that any feature can open. */
export const terminalInGeneralMainFeature = getFeature({
  id: "terminal-in-general-main",
  // Takes the module as a whole. An injectable added there that injects something from a further
  // feature needs that feature among the dependencies below.
  register: (di) => registerInjectablesFromModules(di, [sessions]),
  dependencies: [
    applicationFeature,
    environmentVariablesMainFeature,
    execMainFeature,
    loggerFeature,
    loginShellMainFeature,
    messagingFeature,
    persistedStateFeature,
    pseudoTerminalsFeature,
  ],
});
