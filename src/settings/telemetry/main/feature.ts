import { signedInUserFeature } from "#core/account/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { machineIdMainFeature } from "#storage/machine-id/main/feature.ts";
import { telemetryFeature } from "../feature.ts";
import * as analyticsClient from "./analytics-client.ts";
import * as httpClient from "./http-client.ts";
import * as identify from "./identify.ts";
import * as sendEvent from "./send-event.ts";
import * as track from "./track.ts";

/** Sends the events of all processes to the makers, while the user allows it. */
export const telemetryMainFeature = getFeature({
  id: "telemetry-main-feature",
  register: (di) =>
    registerInjectablesFromModules(di, [analyticsClient, httpClient, identify, sendEvent, track]),
  dependencies: [
    signedInUserFeature,
    applicationFeature,
    environmentVariablesMainFeature,
    fetchMainFeature,
    loggerFeature,
    machineIdMainFeature,
    messagingFeature,
    pacProxyAgentFeature,
    telemetryFeature,
    utilityFeature,
    varsMainFeature,
  ],
});
