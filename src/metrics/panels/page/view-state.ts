import { observable } from "mobx";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";

/** How the user looks at the metrics of a kind. */
export type MetricsViewState = {
  /** The name of the set of series that is drawn. */
  tab: string;
  /** In seconds. */
  timeRange: number;
  showEvents: boolean;
  /** Asks for the metrics again every minute. */
  liveUpdate: boolean;
};

type KindOfCluster = { readonly clusterId: string; readonly kind: string };

export const metricsViewStateInjectable = getInjectable({
  id: "metrics-view-state",
  lifecycle: getKeyedSingletonLifecycleForObject<KindOfCluster>()("clusterId", "kind")(),
  instantiate: (_di, _kind: KindOfCluster): MetricsViewState =>
    observable({ tab: "CPU", timeRange: 3_600, showEvents: true, liveUpdate: true }),
});
