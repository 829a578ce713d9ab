/*
 * Registers the injectables that read the latest usage of nodes and pods, together with the
 * columns that show it. The usage modules take a clock, the namespaces to fetch and the metrics
 * source in use, hence the features listed as dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import * as latestNodeUsage from "./latest-node-usage.ts";
import * as latestPodUsage from "./latest-pod-usage.ts";
import * as nodeColumns from "./node-columns.tsx";
import * as podColumns from "./pod-columns.tsx";

/** The usage of pods and nodes, in their lists. */
export const metricsInListsFeature = getFeature({
  id: "metrics-in-lists",
  register: (di) =>
    registerInjectablesFromModules(di, [latestNodeUsage, latestPodUsage, nodeColumns, podColumns]),
  dependencies: [metricsProviderRendererFeature, selectingNamespacesFeature, timersFeature],
});
