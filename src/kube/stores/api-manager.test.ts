import { computed } from "mobx";
import { expect, it } from "vitest";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { ApiManagerImpl } from "./api-manager.ts";

const getApi = (apiBase: string) =>
  new KubeApi({} as never, {
    objectConstructor: KubeObject,
    kind: "Bucket",
    isNamespaced: true,
    apiBase,
    request: {} as never,
  });

it("leads to the version that is served, among kinds of the same name to that of the group", () => {
  const apis = ["/apis/storage.example.com/v1/buckets", "/apis/source.example.com/v1beta2/buckets"];
  const manager = new ApiManagerImpl({
    apis: computed(() => apis.map(getApi)),
    stores: computed(() => []),
    servedApis: computed(() => []),
    createStore: () => expect.unreachable(),
  });
  const reference = { kind: "Bucket", name: "assets", namespace: "a" };
  const lookup = (apiVersion: string) => manager.lookupApiLink({ ...reference, apiVersion });

  expect(lookup("source.example.com/v1")).toBe(
    "/apis/source.example.com/v1beta2/namespaces/a/buckets/assets",
  );
  expect(lookup("gone.example.com/v1")).toBe(
    "/apis/storage.example.com/v1/namespaces/a/buckets/assets",
  );
});
