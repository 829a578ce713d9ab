/*
 * Checks that a watched list of clusters follows its space through a rename. The real source and
 * query run on substitutes for the platform, the timers and the writing of kubeconfigs. The test
 * watches the children, changes the space's name and waits until the new name shows in the result.
 */
import { autorun, observable, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { ostrelPlatformClientInjectionToken } from "#account/platform/main/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  computedMinuteIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { writeSharedKubeconfigInjectionToken } from "#spaces/share-proxy/main/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { spacesClustersSourceInjectable } from "./main/entities.ts";
import {
  clustersOfSpaceInjectable,
  spacesClustersRevisionInjectable,
} from "./main/platform-spaces.ts";

it("leads to the clusters of a space by its new name, once it is renamed", async () => {
  const di = createContainer("main");
  di.register(
    clustersOfSpaceInjectable,
    spacesClustersRevisionInjectable,
    spacesClustersSourceInjectable,
  );
  substitute(di, computedMinuteIntervalInjectionToken, observable.box(0));
  substitute(di, setControlledTimeoutInjectionToken, () => () => {});
  substitute(di, logWarningInjectionToken, () => {});
  // The platform gives the same cluster for whatever name it is asked, so its answer can't show
  // which name was used.
  substitute(di, ostrelPlatformClientInjectionToken, {
    space: { getClusters: async () => [{ id: "c1", name: "prod" }] },
  } as never);
  // The space's name is returned as the path, which makes the name visible in `filePath`.
  substitute(di, writeSharedKubeconfigInjectionToken, async ({ space }) => result.ok(space.name));
  const space = observable.box({ metadata: { name: "shop" } } as Entity, { deep: false });
  const source = await di.inject(spacesClustersSourceInjectable);
  const children = source.watchChildrenFor({ entity: space });
  // Keeps the children observed throughout, as in the catalog. The disposer that `autorun` returns
  // ends this with the test.
  onTestFinished(autorun(() => children.get()));
  await expect.poll(() => children.get()).toMatchObject([{ spec: { filePath: "shop" } }]);

  // The box is the one that `watchChildrenFor` was given, so the list has to change without a
  // second call.
  runInAction(() => space.set({ metadata: { name: "store" } } as Entity));

  await expect.poll(() => children.get()).toMatchObject([{ spec: { filePath: "store" } }]);
});
