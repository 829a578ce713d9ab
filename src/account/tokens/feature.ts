/*
 * Bundles the account parts that aren't bound to the main process: the values derived from the
 * tokens, what is contributed elsewhere, and the life of the store. The main process adds the
 * opening and refreshing in a feature of its own, which depends on this one.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { reopenAuthTokenStoreInjectable } from "#account/contracts.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as claims from "./claims.ts";
import * as contributions from "./contributions.ts";
import * as refreshRequest from "./refresh-request.ts";
import * as signedIn from "./signed-in.ts";
import * as storeLifecycle from "./store-lifecycle.ts";
import * as substitutes from "./substitutes.ts";

/** Lets every process know who is signed in. */
export const ostrelIdFeature = getFeature({
  id: "ostrel-id",
  register: (di) => {
    registerInjectablesFromModules(di, [
      claims,
      contributions,
      refreshRequest,
      signedIn,
      storeLifecycle,
      substitutes,
    ]);
    // Declared among the contracts and not in one of the modules above, so it needs its own
    // registration. The main process supplies its implementation.
    di.register(reopenAuthTokenStoreInjectable);
  },
  dependencies: [
    applicationFeature,
    computedChannelFeature,
    environmentVariablesFeature,
    fsFeature,
    ostrelPlatformConfigFeature,
    loggerFeature,
    utilityFeature,
  ],
});
