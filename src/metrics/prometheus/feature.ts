import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { metricsProviderFeature } from "#metrics/sources/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as settings from "./settings.ts";

/** What main and windows know of the Prometheus of each cluster. */
export const prometheusFeature = getFeature({
  id: "prometheus",
  register: (di) => registerInjectablesFromModules(di, [settings]),
  dependencies: [metricsProviderFeature, persistedStateFeature],
});
