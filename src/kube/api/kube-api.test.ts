import { expect, it, vi } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import type { JsonApiRequest } from "./json-api.ts";
import { KubeApi } from "./kube-api.ts";
import { KubeObject } from "./kube-object.ts";

it("asks for the next page of a list while one is on its way", async () => {
  const secondIsAsked = Promise.withResolvers<void>();
  const api = new KubeApi({} as never, {
    objectConstructor: KubeObject,
    kind: "Pod",
    apiBase: "/api/v1/pods",
    request: {
      getV2: async ({ query, onBeginning }: JsonApiRequest) => {
        const isFirst = !new Map(query).has("continue");
        const metadata = { resourceVersion: "1", ...(isFirst && { continue: "second" }) };
        const items = [{ metadata: { name: isFirst ? "one" : "two" } }];
        const list = { kind: "PodList", apiVersion: "v1", metadata, items };
        onBeginning?.(JSON.stringify(list).slice(0, -5));

        if (isFirst) {
          await secondIsAsked.promise;
        } else {
          secondIsAsked.resolve();
        }

        return result.ok(list);
      },
    } as never,
  });

  expect((await api.chunkedList())?.map((item) => item.getName())).toEqual(["one", "two"]);
});

it("gives up a list that has no end", async () => {
  const items = Array.from({ length: 100_000 }, (_, index) => ({
    metadata: { name: String(index) },
  }));
  const getV2 = vi.fn(async () =>
    result.ok({ kind: "PodList", apiVersion: "v1", metadata: { continue: "next" }, items }),
  );
  const api = new KubeApi({} as never, {
    objectConstructor: class extends KubeObject {},
    kind: "Pod",
    apiBase: "/api/v1/pods",
    request: { getV2 } as never,
  });

  await expect(api.chunkedList()).rejects.toThrow("more than 500,000 objects");
});

class Report extends KubeObject {
  readonly count = (this.spec.findings as readonly unknown[]).map(String).length;

  constructor(document: unknown) {
    super({ spec: { findings: [] }, ...(document as object) });
  }
}

it("knows an object that its class can't read by its name, and all others in full", async () => {
  const getReport = (name: string, findings: unknown) => ({
    metadata: { name },
    spec: { findings },
  });
  const items = [getReport("odd", "none"), getReport("sound", ["one"])];
  const logWarn = vi.fn();
  const api = new KubeApi({ logWarn } as never, {
    objectConstructor: Report,
    kind: "Report",
    apiBase: "/apis/example.com/v1/reports",
    request: {
      getV2: async () =>
        result.ok({ kind: "ReportList", apiVersion: "example.com/v1", metadata: {}, items }),
    } as never,
  });

  expect((await api.list()).map((report) => [report.getName(), report.count])).toEqual([
    ["odd", 0],
    ["sound", 1],
  ]);
  expect(logWarn).toHaveBeenCalledOnce();
});
