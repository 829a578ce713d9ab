import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as following from "./following.ts";
import * as providing from "./providing.ts";

/** Lets this process follow what others compute, and compute what others follow. */
export const computedChannelFeature = getFeature({
  id: "computed-channel",
  register: (di) => registerInjectablesFromModules(di, [following, providing]),
  dependencies: [messagingFeature],
});
