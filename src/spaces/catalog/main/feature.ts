/*
 * Joins the parts of spaces that run in main: queries to the platform, the entity sources built on
 * them and the listeners that answer windows. The features they inject from, such as timers,
 * logging, the platform client and the share proxy, are listed as dependencies.
 */
import { ostrelPlatformClientMainFeature } from "#account/platform/main/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { computedIntervalFeature, timersFeature } from "#core/timers/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { shareProxyFeature } from "#spaces/share-proxy/main/feature.ts";
import { ostrelSpacesFeature } from "../feature.ts";
import * as answers from "./answers.ts";
import * as entities from "./entities.ts";
import * as platformSpaces from "./platform-spaces.ts";

/** Brings the spaces of the signed-in user into the catalog. */
export const ostrelSpacesMainFeature = getFeature({
  id: "ostrel-spaces-main",
  // A module's namespace holds only its exports, so an injectable in these files has to be
  // exported to be registered here.
  register: (di) => registerInjectablesFromModules(di, [answers, entities, platformSpaces]),
  dependencies: [
    computedChannelFeature,
    computedIntervalFeature,
    entityAggregatorMainFeature,
    loggerFeature,
    messagingFeature,
    ostrelPlatformClientMainFeature,
    ostrelSpacesFeature,
    shareProxyFeature,
    timersFeature,
  ],
});
