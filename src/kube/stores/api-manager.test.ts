/*
 * Checks the API manager without a cluster: which API a reference leads to, and when the APIs are
 * looked up anew. They are made from mere paths, all of one kind, and nothing is requested.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { ApiManagerImpl } from "./api-manager.ts";

const createManager = (apiBases: readonly string[], isClusterInUse = observable.box(true)) =>
  new ApiManagerImpl({
    apis: computed(() => apiBases.map(getApi)),
    stores: computed(() => []),
    servedApis: computed(() => []),
    isClusterInUse,
    // Fails the test if a store is ever made, as links and counts need none.
    createCustomResourceStore: () => expect.unreachable(),
  });

const getApi = (apiBase: string) =>
  new KubeApi({} as never, {
    objectConstructor: KubeObject,
    kind: "Bucket",
    isNamespaced: true,
    apiBase,
    request: {} as never,
  });

it("leads to the version that is served, among kinds of the same name to that of the group", () => {
  const manager = createManager([
    "/apis/storage.example.com/v1/buckets",
    "/apis/source.example.com/v1beta2/buckets",
  ]);
  const reference = { kind: "Bucket", name: "assets", namespace: "a" };
  const lookup = (apiVersion: string) => manager.lookupApiLink({ ...reference, apiVersion });

  // Only v1beta2 of this group is there. The group decides, although the other one comes first.
  expect(lookup("source.example.com/v1")).toBe(
    "/apis/source.example.com/v1beta2/namespaces/a/buckets/assets",
  );
  // Nobody has this group, so the first API of the kind is taken.
  expect(lookup("gone.example.com/v1")).toBe(
    "/apis/storage.example.com/v1/namespaces/a/buckets/assets",
  );
});

it("keeps what it knows while the cluster is not in use", () => {
  const apiBases = observable.array(["/apis/example.com/v1/buckets"]);
  const isInUse = observable.box(false);
  const manager = createManager(apiBases, isInUse);
  const countApis = () => manager.apis.size;
  // The first reading looks the APIs up even when the cluster is not in use, since nothing is
  // known before.
  expect(countApis()).toBe(1);

  runInAction(() => apiBases.push("/apis/example.com/v1/ships"));
  expect(countApis()).toBe(1);

  runInAction(() => isInUse.set(true));
  expect(countApis()).toBe(2);
});
