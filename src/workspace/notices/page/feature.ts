/*
 * Registers the bell and the loading of its notices, together with the features that they inject
 * from: fetching, logging, build settings, the interval, telemetry, icons, elements and the top
 * bar.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { telemetryRendererFeature } from "#settings/telemetry/page/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { topBarFeature } from "#workspace/top-bar/page/feature.ts";
import * as bell from "./bell.tsx";
import * as notices from "./notices.ts";

/** A bell for what the makers tell all users. */
export const cloudNotificationsFeature = getFeature({
  id: "cloud-notifications",
  // Registers what the two modules export, so an injectable that isn't exported from them would be
  // left out.
  register: (di) => registerInjectablesFromModules(di, [bell, notices]),
  dependencies: [
    computedIntervalFeature,
    elementComponentFeature,
    environmentVariablesFeature,
    fetchFeature,
    iconFeature,
    loggerFeature,
    telemetryRendererFeature,
    topBarFeature,
  ],
});
