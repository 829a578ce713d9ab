/*
 * Walks one cluster through being unknown, connected, dropped from the list and disconnected, and
 * checks at each step whether it counts as gone. Only the two injectables under test are real; the
 * list of clusters is a box that the test sets by hand.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { substitute } from "#testing/overrides.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterIsGoneInjectionToken,
  clustersInjectionToken,
  type KubeconfigContext,
} from "./contracts.ts";
import { clusterConnectionStatusInjectable, clusterIsGoneInjectable } from "./state.ts";

it("takes the only cluster for gone once it is disconnected, as its kubeconfig may just be written anew", () => {
  const clusters = observable.box<readonly (readonly [string, KubeconfigContext])[]>([]);
  const di = createContainer("window");
  di.register(clusterConnectionStatusInjectable, clusterIsGoneInjectable);
  substitute(di, clustersInjectionToken, clusters);
  const status = di.inject(clusterConnectionStatusInjectionToken, "only");
  const isGone = di.inject(clusterIsGoneInjectionToken, "only");
  // The catalog has yet to be read.
  expect(isGone.get()).toBe(false);

  runInAction(() => {
    clusters.set([["only", { kubeConfigPath: "/config", contextName: "only" }]]);
    status.set("access-granted");
  });
  expect(isGone.get()).toBe(false);

  // Off the list but still connected isn't gone yet.
  runInAction(() => clusters.set([]));
  expect(isGone.get()).toBe(false);

  // The list is as empty as at the first check, where the cluster did not count as gone, so an
  // empty list alone decides nothing.
  runInAction(() => status.set("disconnected"));
  expect(isGone.get()).toBe(true);
});
