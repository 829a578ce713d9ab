/*
 * Registers the shared measurements of a cluster and the metrics source that answers from them.
 * The internal proxy is needed to fetch the measurements, the provider feature for the source that
 * is registered here.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { metricsProviderFeature } from "#metrics/sources/feature.ts";
import * as measurements from "./measurements.ts";
import * as source from "./metrics-server-source.ts";

/** Takes the metrics of clusters from the Kubernetes Metrics Server. */
export const metricsServerMainFeature = getFeature({
  id: "metrics-server-main",
  register: (di) => registerInjectablesFromModules(di, [measurements, source]),
  dependencies: [internalProxyFeature, metricsProviderFeature],
});
