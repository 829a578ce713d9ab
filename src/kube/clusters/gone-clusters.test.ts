import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { substitute } from "#testing/overrides.ts";
import {
  clusterIsGoneInjectionToken,
  clustersInjectionToken,
  type KubeconfigContext,
} from "./contracts.ts";
import { clusterIsGoneInjectable } from "./state.ts";

it("takes the only cluster for gone once it has left the catalog, and none before that has been read", () => {
  const clusters = observable.box<readonly (readonly [string, KubeconfigContext])[]>([]);
  const di = createContainer("window");
  di.register(clusterIsGoneInjectable);
  substitute(di, clustersInjectionToken, clusters);
  const isGone = di.inject(clusterIsGoneInjectionToken, "only");
  expect(isGone.get()).toBe(false);

  runInAction(() => clusters.set([["only", { kubeConfigPath: "/config", contextName: "only" }]]));
  expect(isGone.get()).toBe(false);

  runInAction(() => clusters.set([]));
  expect(isGone.get()).toBe(true);
});
