import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { metricsProviderFeature } from "#metrics/sources/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as settings from "./settings.ts";

/** The settings of each cluster's Prometheus, which main and windows know. */
export const prometheusFeature = getFeature({
  id: "prometheus",
  register: (di) => registerInjectablesFromModules(di, [settings]),
  dependencies: [metricsProviderFeature, persistedStateFeature],
});
