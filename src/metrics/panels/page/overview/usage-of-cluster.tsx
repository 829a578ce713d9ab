/*
 * Adds a part to the cluster overview page with a metrics chart above pies of what is taken. One
 * answer of metrics feeds both: its sets go to the chart, its last points to the pies, which fill
 * gaps from the node and pod stores. An outer component looks at the preference first, so nothing
 * of this is mounted where cluster metrics are hidden. The last injectable names the two stores
 * that the overview path depends on.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { clusterOverviewPath } from "#kube/clusters/entities/contracts.ts";
import { clusterHiddenMetricsPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import { kubeListViewDependentStoreInjectionToken } from "#resources/lists/page/cluster-page.tsx";
import { clusterOverviewPartInjectionToken } from "#resources/overview/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { clusterSets } from "../chart-sets.ts";
import { MetricsChart } from "../metrics-chart.tsx";
import { metricsViewStateInjectable } from "../view-state.ts";
import { clusterMetricsInjectable } from "./cluster-metrics.ts";
import { UsagePies } from "./usage-pies.tsx";

const Usage = observer(({ clusterId }: ClusterTab) => {
  const nodes = useInject(nodeStoreInjectionToken, { clusterId }).items;
  const podStore = useInject(podStoreInjectionToken, { clusterId });
  const { value, pending } = useInject(clusterMetricsInjectable, clusterId);
  const viewState = useInject(metricsViewStateInjectable, { clusterId, kind: "Cluster" });
  // Read while the observer renders, so a new answer redraws the chart and the pies together.
  const metrics = value.get();

  // Sets of another time range than the chosen one are held back: if the user goes from 3600 to
  // 86400 seconds, the chart gets undefined until an answer for 86400 is there. The pies need only
  // last points and stay. Pods are passed on only once the store is complete, as a sum over half
  // of them would look like a real figure.
  return (
    <Div $flex={{ direction: "vertical", gap: "m" }} $flexChild="fixed" $padding="m">
      <MetricsChart
        clusterId={clusterId}
        value={result.map(metrics, ({ sets, timeRange }) =>
          timeRange === viewState.timeRange ? sets : undefined,
        )}
        isPending={pending.get()}
        viewState={viewState}
        tabs={Object.keys(clusterSets)}
      />
      {metrics.isOk && (
        <UsagePies
          lastPoints={metrics.value.lastPoints}
          nodes={nodes}
          pods={podStore.isComplete ? podStore.items : undefined}
        />
      )}
    </Div>
  );
});

/**
 * The check can't move into Usage, whose hooks would by then have injected the metrics.
 */
const UsageUnlessHidden = observer((props: ClusterTab) =>
  useInject(clusterHiddenMetricsPreferenceInjectionToken, props.clusterId).has("Cluster") ? null : (
    <Usage {...props} />
  ),
);

export const usageOfCluster = getInjectable({
  id: "usage-of-cluster",
  injectionToken: clusterOverviewPartInjectionToken,
  instantiate: () => ({ orderNumber: 40, Component: UsageUnlessHidden }),
});

export const storesOfUsage = getInjectable({
  id: "stores-of-cluster-usage",
  injectionToken: kubeListViewDependentStoreInjectionToken.for(clusterOverviewPath),
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }) => [
    di.inject(nodeStoreInjectionToken, { clusterId }),
    await di.inject(podStoreInjectionToken, { clusterId }),
  ],
});
