/*
 * Puts the main side of metrics together: the choice of a source, and the listeners that pass
 * requests on to it. The sources themselves come from other features.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { metricsProviderFeature } from "../feature.ts";
import * as answers from "./answers.ts";
import * as primarySource from "./primary-source.ts";

/** Chooses the source of each cluster's metrics, and asks it for windows. */
export const metricsProviderMainFeature = getFeature({
  id: "metrics-provider-main",
  // Modules are passed whole, so an injectable has to be exported to be registered.
  register: (di) => registerInjectablesFromModules(di, [answers, primarySource]),
  dependencies: [
    clusterCommonFeature,
    internalProxyFeature,
    metricsProviderFeature,
    computedChannelFeature,
  ],
});
