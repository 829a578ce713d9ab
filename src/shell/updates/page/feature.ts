/*
 * Adds the notifications about updates to a page. It names the features whose registrations they
 * rely on, among them the computed channels through which the news is followed.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { updatesFeature } from "../feature.ts";
import { tellUpdateNews } from "./tell-news.tsx";

/** Tells the user of newer versions. */
export const updatesRendererFeature = getFeature({
  id: "updates-renderer",
  register: (di) => di.register(tellUpdateNews),
  dependencies: [applicationFeature, computedChannelFeature, updatesFeature],
});
