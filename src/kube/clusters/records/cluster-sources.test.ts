/*
 * Connects a main process and a window to follow clusters from a source registered in the window
 * to the records read in main. The values cross between the two asynchronously, hence the polling.
 * A second source then reports the same cluster, which must not collide with the first.
 */
import { computed, observable, observe, runInAction } from "mobx";
import { expect, it } from "vitest";
import { computedChannelFeatureForMain } from "#core/computed-channels/main/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import {
  type ClusterDescription,
  clusterRecordsInjectionToken,
  clusterSourceInjectionToken,
} from "./contracts.ts";
import { clusterSourceFeatureForMain } from "./main/feature.ts";
import { clusterSourceFeatureForRenderer } from "./page/feature.ts";

it("puts the clusters into the catalog that features of windows find", async () => {
  const { main, window } = await connectProcesses({
    main: [entityAggregatorMainFeature, computedChannelFeatureForMain, clusterSourceFeatureForMain],
    window: [entityAggregatorRendererFeature, clusterSourceFeatureForRenderer],
  });
  const clusters = main.inject(clusterRecordsInjectionToken);
  // Keeps the computed observed for the whole test. MobX suspends a computed without observers and
  // would calculate it afresh on each read.
  observe(clusters, () => {});

  // Starts as `undefined`, which stands for a source that is still looking.
  const found = observable.box<readonly ClusterDescription[] | undefined>();
  // Sources made here share one box, so both report a cluster with the id `"shop"`.
  const getSource = (id: string) =>
    getInjectable({
      id,
      injectionToken: clusterSourceInjectionToken,
      instantiate: () => ({ name: id, clusters: computed(() => found.get()) }),
    });
  window.register(getSource("cloud"));
  const shop = { id: "shop", name: "Shop", kubeconfigFilePath: "/shop", contextName: "admin" };
  runInAction(() => found.set([shop]));

  await expect.poll(() => clusters.get()).toHaveLength(1);
  // The id is taken out because it is derived and not `"shop"` itself. The default satisfies the
  // type for an empty list.
  const [{ id, ...record } = { id: "" }] = clusters.get();
  expect(record).toMatchObject({ name: "Shop", kubeconfigFilePath: "/shop", contextName: "admin" });

  // Another source may call its cluster the same.
  window.register(getSource("other-cloud"));
  // Counts distinct ids, so two clusters sharing one would leave the size at 1.
  await expect.poll(() => new Set(clusters.get().map((cluster) => cluster.id)).size).toBe(2);
  expect(clusters.get()[0]?.id).toBe(id);
});
