/*
 * Puts the window side of metrics together: requests to main over the channels, the requests for
 * pods, workloads and nodes built on them, and the view of the sources.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { metricsProviderFeature } from "../feature.ts";
import * as requestMetrics from "./request-metrics.ts";
import * as requestOfEachKind from "./request-of-each-kind.ts";
import * as sources from "./sources.ts";

/** Asks main for metrics. */
export const metricsProviderRendererFeature = getFeature({
  id: "metrics-provider-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [requestMetrics, requestOfEachKind, sources]),
  dependencies: [computedChannelFeature, metricsProviderFeature],
});
