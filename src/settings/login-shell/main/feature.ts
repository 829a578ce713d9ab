/*
 * Puts together the part of the login shell support that runs in main: computing the environment,
 * its substitutes and the sync. An injectable that one of these modules exports needs no line
 * here, while a new module has to join the list. Computing needs a logger, a timeout and the
 * platform flag, hence the features for logging, timers and vars among the dependencies.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { userShellFeature } from "../feature.ts";
import * as computeEnvironment from "./compute-environment.ts";
import * as substitutes from "./substitutes.ts";
import * as sync from "./sync.ts";

/** Lets all that main starts have the environment of the user's login shell. */
export const loginShellMainFeature = getFeature({
  id: "login-shell-main",
  register: (di) => registerInjectablesFromModules(di, [computeEnvironment, substitutes, sync]),
  dependencies: [
    applicationFeature,
    computedChannelFeature,
    environmentVariablesMainFeature,
    loggerFeature,
    messagingFeature,
    timersFeature,
    userShellFeature,
    varsMainFeature,
  ],
});
