import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { userShellFeature } from "../feature.ts";
import * as followEnvironment from "./follow-environment.ts";

/** Gives windows the environment that main has from the user's login shell. */
export const loginShellPageFeature = getFeature({
  id: "login-shell-page",
  register: (di) => registerInjectablesFromModules(di, [followEnvironment]),
  dependencies: [applicationFeature, computedChannelFeature, messagingFeature, userShellFeature],
});
