import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import * as latestPodUsage from "./latest-pod-usage.ts";
import * as podColumns from "./pod-columns.tsx";

/** What pods and nodes take, in their lists. */
export const metricsInListsFeature = getFeature({
  id: "metrics-in-lists",
  register: (di) => registerInjectablesFromModules(di, [latestPodUsage, podColumns]),
  dependencies: [metricsProviderRendererFeature, selectingNamespacesFeature, timersFeature],
});
