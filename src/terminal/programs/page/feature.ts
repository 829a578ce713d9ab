/*
 * Brings together the two modules with which a window runs programs, one by messages to main and
 * one with the injected `spawn`, and the features that they build on.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { userShellFeature } from "#settings/login-shell/feature.ts";
import { execWindowFeature } from "#storage/child-processes/page/feature.ts";
import * as runInPseudoTerminal from "./run-in-pseudo-terminal.ts";
import * as runProgram from "./run-program.ts";

/** Lets windows run programs of the user's computer. */
export const hostShellSpawnRendererFeature = getFeature({
  id: "host-shell-spawn-renderer",
  // A namespace holds just what its module exports, so an injectable that isn't exported can't be
  // registered from here.
  register: (di) => registerInjectablesFromModules(di, [runInPseudoTerminal, runProgram]),
  dependencies: [
    environmentVariablesFeature,
    execWindowFeature,
    messagingFeature,
    userShellFeature,
    utilityFeature,
  ],
});
