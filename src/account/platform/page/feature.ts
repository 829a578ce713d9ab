/*
 * Registers the lookup of the signed-in user, then spreads the requesters list into one more
 * registration, with messaging as the only feature this one depends on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as fetchUserInformation from "./fetch-user-information.ts";
import { requesters } from "./requesters.ts";

/** Lets windows ask the platform. */
export const ostrelPlatformClientRendererFeature = getFeature({
  id: "ostrel-platform-client-renderer",
  register: (di) => {
    registerInjectablesFromModules(di, [fetchUserInformation]);
    di.register(...requesters);
  },
  dependencies: [messagingFeature],
});
