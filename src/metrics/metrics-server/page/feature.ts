import { getFeature } from "#core/container/features/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import { metricsServerInfo } from "./metrics-info.tsx";

/** Tells where the metrics of clusters without Prometheus come from. */
export const metricsServerRendererFeature = getFeature({
  id: "metrics-server-renderer",
  register: (di) => di.register(metricsServerInfo),
  dependencies: [metricsProviderRendererFeature],
});
