import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { hasAccessTokenInjectionToken } from "#account/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { result } from "#core/utilities/results/result.ts";
import { requestClusterDeactivationInjectionToken } from "#kube/clusters/contracts.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { type Entity, entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { type KnownSharedCluster, knownSharedClustersInjectable } from "./contracts.ts";
import { leaveClustersInjectable, sharedClustersInjectable } from "./main/follow-clusters.ts";

const createCluster = (id: string) =>
  createKubernetesClusterContext({
    metadata: { id, name: id, labels: { isSpacesCluster: true } },
    spec: { contextName: id, filePath: `/${id}.yaml`, origin: "shop" },
  }) as Entity;

const known = observable.map<string, KnownSharedCluster>([], { deep: false });

/** Main after a start, whose catalog has these clusters. Nobody knows yet who is signed in. */
const start = async (...clusterIds: readonly string[]) => {
  const clusters = observable.box(clusterIds.map(createCluster), { deep: false });
  const token = observable.box<string | undefined>(undefined);
  const removedFiles: string[] = [];
  const di = createContainer("main");
  di.register(knownSharedClustersInjectable, leaveClustersInjectable, sharedClustersInjectable);
  substitute(di, knownSharedClustersInjectable, { promise: async () => known } as never);
  substitute(di, entitiesWithKindInjectionToken, clusters);
  substitute(
    di,
    ostrelIdUserIdInjectionToken,
    computed(() => token.get() || undefined),
  );
  substitute(
    di,
    hasAccessTokenInjectionToken,
    computed(() => token.get() !== ""),
  );
  substitute(di, requestClusterDeactivationInjectionToken, async () => {});
  substitute(di, removeFileIfExistsInjectionToken, async (path) => {
    removedFiles.push(path);

    return result.ok();
  });
  const stop = await di.inject(leaveClustersInjectable)();

  return {
    stop,
    removedFiles,
    signIn: (userId: string) => runInAction(() => token.set(userId)),
    signOut: () => runInAction(() => token.set("")),
    list: (...ids: readonly string[]) => runInAction(() => clusters.set(ids.map(createCluster))),
    getLeft: () => [...known].flatMap(([id, { hasLeft }]) => (hasLeft ? [id] : [])),
  };
};

it("leaves the clusters that a user has lost, and no others", async () => {
  const first = await start();
  first.list("prod", "test");
  first.signIn("anna");
  expect(first.getLeft()).toEqual([]);

  first.list("prod");
  expect(first.getLeft()).toEqual(["test"]);
  await expect.poll(() => first.removedFiles).toEqual(["/test.yaml"]);
  first.stop();

  // The tokens are read after the catalog, or can't be read.
  const second = await start();
  second.list("prod");
  expect(second.getLeft()).toEqual(["test"]);

  // It is shared with him as well, but not what she has open.
  second.signIn("ben");
  expect(second.getLeft()).toEqual(["prod", "test"]);
  runInAction(() => known.clear());
  expect(known.get("prod")).toMatchObject({ userId: "ben", hasLeft: false });
  expect(second.removedFiles).toEqual([]);

  second.signOut();
  expect(second.getLeft()).toEqual(["prod"]);
  second.stop();
});
