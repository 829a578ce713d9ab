/*
 * Gathers the injectables behind the Prometheus support into one feature: finding the service,
 * asking it, writing queries for it and offering it as a source of metrics. The dependencies bring
 * in what those injectables are given by token, such as timers, the list of services and the proxy
 * to the cluster.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { findingServicesFeature } from "#metrics/services/feature.ts";
import { prometheusFeature } from "../feature.ts";
import * as answers from "./answers.ts";
import * as findPrometheus from "./find-prometheus.ts";
import * as prometheusSource from "./prometheus-source.ts";
import * as providers from "./providers.ts";
import * as requestPrometheus from "./request-prometheus.ts";

/** Finds the Prometheus of each cluster, and asks it by way of the API server. */
export const prometheusMainFeature = getFeature({
  id: "prometheus-main",
  // Whole modules are handed over, so a new module needs its line here.
  register: (di) =>
    registerInjectablesFromModules(di, [
      answers,
      findPrometheus,
      prometheusSource,
      providers,
      requestPrometheus,
    ]),
  dependencies: [
    computedChannelFeature,
    computedIntervalFeature,
    findingServicesFeature,
    internalProxyFeature,
    prometheusFeature,
  ],
});
