/*
 * Gathers the metrics sources and cost monitoring under a single feature for the main process. It
 * registers nothing itself, so its whole effect lies in the features it depends on.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { costMonitoringNavigatorSourceFeature } from "#metrics/costs/main/feature.ts";
import { metricsServerMainFeature } from "#metrics/metrics-server/main/feature.ts";
import { prometheusMainFeature } from "#metrics/prometheus/main/feature.ts";
import { metricsProviderMainFeature } from "#metrics/sources/main/feature.ts";

/** Metrics and costs, in the main process. */
export const metricsFeatureForMain = getFeature({
  id: "metrics-for-main",
  register: () => {},
  dependencies: [
    metricsProviderMainFeature,
    metricsServerMainFeature,
    prometheusMainFeature,
    costMonitoringNavigatorSourceFeature,
  ],
});
