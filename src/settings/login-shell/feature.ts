/*
 * Registers the user's shell setting together with the shared function that waits for the shell
 * environment. The latter comes from the contracts and not from the listed module, hence its own
 * call of register.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { waitForShellEnvironmentInjectable } from "./contracts.ts";
import * as userShell from "./user-shell.ts";

/** Knows which shell the user works with. */
export const userShellFeature = getFeature({
  id: "user-shell",
  register: (di) => {
    registerInjectablesFromModules(di, [userShell]);
    di.register(waitForShellEnvironmentInjectable);
  },
  dependencies: [environmentVariablesFeature, userPreferencesFeature, varsFeature],
});
