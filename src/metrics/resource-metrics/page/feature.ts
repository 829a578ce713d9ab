/*
 * Registers the range query, the check for a configured Prometheus and the source of resource
 * metrics together, along with the feature for the resources that queries are written from.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import * as prometheusQueries from "./prometheus-queries.ts";
import * as seriesSource from "./series-source.ts";

/** Lets features and extensions ask the Prometheus of a cluster. */
export const prometheusForRendererFeature = getFeature({
  id: "prometheus-for-renderer",
  register: (di) => registerInjectablesFromModules(di, [prometheusQueries, seriesSource]),
  dependencies: [kubeResourceFeature],
});
