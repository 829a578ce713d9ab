/*
 * Gathers what a window needs to show metrics and costs: the sources and their info, the panels,
 * the usage columns in lists and cost monitoring. Depending on this one feature brings in the
 * others.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { costMonitoringFeature } from "#metrics/costs/page/feature.ts";
import { metricsInListsFeature } from "#metrics/lists/page/feature.ts";
import { metricsServerRendererFeature } from "#metrics/metrics-server/page/feature.ts";
import { metricsPanelsFeature } from "#metrics/panels/page/feature.ts";
import { prometheusRendererFeature } from "#metrics/prometheus/page/feature.ts";
import { prometheusForRendererFeature } from "#metrics/resource-metrics/page/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import { ostrelMetricsFeature } from "#metrics/stack/page/feature.ts";

/** Metrics and costs, in every window. */
export const metricsFeatureForPage = getFeature({
  id: "metrics-for-page",
  // Empty because the dependencies do their own registering; a further feature takes effect here
  // by being listed below.
  register: () => {},
  dependencies: [
    metricsProviderRendererFeature,
    metricsInListsFeature,
    metricsPanelsFeature,
    metricsServerRendererFeature,
    prometheusForRendererFeature,
    prometheusRendererFeature,
    ostrelMetricsFeature,
    costMonitoringFeature,
  ],
});
