/*
 * Runs the lists of KubeApi against a hand-written getV2, so a test decides when and how a page
 * arrives without a server. Where pages differ, the answer is chosen by the continue token in the
 * query, which chunkedList sends from the second page on. The tests then compare what the caller
 * gets, and in places what it was told or how often it asked.
 */
import { setTimeout } from "node:timers/promises";
import { expect, it, vi } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import type { JsonApiRequest } from "./json-api.ts";
import { KubeApi } from "./kube-api.ts";
import { KubeObject } from "./kube-object.ts";

it.each([
  ["built-in kinds", {}],
  ["custom resources", { apiVersion: "example.com/v1", kind: "Report" }],
])(
  "tells the first items of %s while the rest of a slow page is on its way, and asks for the next",
  async (_, type) => {
    const secondIsAsked = Promise.withResolvers<void>();
    // The owner and the template have names too, which must not show up as items of their own.
    const getItem = (name: string) => ({
      ...type,
      metadata: { name, ownerReferences: [{ name: "owner" }] },
      spec: { template: { metadata: { name } } },
    });
    const api = new KubeApi({} as never, {
      objectConstructor: KubeObject,
      kind: "Report",
      apiBase: "/apis/example.com/v1/reports",
      pageSize: 4,
      request: {
        getV2: async ({ query, onPiece }: JsonApiRequest) => {
          const isFirst = !new Map(query).has("continue");
          const metadata = isFirst ? { continue: "second", remainingItemCount: 1 } : {};
          const items = (isFirst ? ["one", "two", "three", "four"] : ["five"]).map(getItem);
          const list = { kind: "ReportList", apiVersion: "v1", metadata, items };

          if (isFirst) {
            // Longer than the 250 ms that chunkedList waits before it tells the first items apart
            // from their page.
            await setTimeout(300);
            const text = JSON.stringify(list);
            const isThere = text.indexOf("three");
            // A piece comes with all the text so far. The first ends inside item "one", the second
            // inside "three", so just two items are complete.
            onPiece?.(text.slice(0, 150), text.slice(0, 150));
            onPiece?.(text.slice(150, isThere), text.slice(0, isThere));
            // The first page ends only after the second is asked for. A client that read one page
            // after the other would hang here.
            await secondIsAsked.promise;
          } else {
            secondIsAsked.resolve();
          }

          return result.ok(list);
        },
      } as never,
    });
    const onPage = vi.fn();

    const all = await api.chunkedList({}, {}, onPage);

    const getNames = (list: readonly KubeObject[] = []) => list.map((item) => item.getName());
    expect(getNames(all)).toEqual(["one", "two", "three", "four", "five"]);
    // The early call counts what is left of the page and behind it: 4 - 2 + 1 = 3. The whole page
    // then comes again, with the server's own count of 1.
    expect(onPage.mock.calls.map(([items, remaining]) => [getNames(items), remaining])).toEqual([
      [["one", "two"], 3],
      [["one", "two", "three", "four"], 1],
      [["five"], 0],
    ]);
  },
);

it("asks once more for a page whose line has broken, and from its beginning for a list that has none yet", async () => {
  const asked: string[] = [];
  const getV2 = vi.fn(async ({ query }: JsonApiRequest) => {
    const token = String(new Map(query).get("continue") ?? "first");
    asked.push(token);

    // Fails the first request for each token and answers the next.
    if (asked.filter((each) => each === token).length === 1) {
      return result.error(new Error("network error"));
    }

    const metadata = token === "first" ? { continue: "second" } : {};

    return result.ok({
      kind: "PodList",
      apiVersion: "v1",
      metadata,
      items: [{ metadata: { name: token } }],
    });
  });
  const api = new KubeApi({} as never, {
    objectConstructor: KubeObject,
    kind: "Pod",
    apiBase: "/api/v1/pods",
    request: { getV2 } as never,
  });

  const pods = await api.chunkedList();
  expect(pods?.map((pod) => pod.getName())).toEqual(["first", "second"]);
  expect(asked).toEqual(["first", "first", "second", "second"]);

  getV2.mockResolvedValue(result.error(Object.assign(new Error("refused"), { status: 403 })));
  // Forgets the four calls above but keeps the new answer, so that only the refused list is
  // counted. An error with a status is not asked for again.
  getV2.mockClear();
  await expect(api.chunkedList()).rejects.toThrow();
  expect(getV2).toHaveBeenCalledOnce();

  // What is not a list must not look like the end of one.
  getV2.mockResolvedValue(result.ok({} as never));
  await expect(api.chunkedList()).rejects.toThrow("not an array");
});

it("gives up a list that has no end", async () => {
  const items = Array.from({ length: 100_000 }, (_, index) => ({
    metadata: { name: String(index) },
  }));
  // Every page leads to another. Five make 500,000 objects, so the sixth is the first to exceed
  // the limit.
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
  /**
   * Throws for findings that are a text, since a text has no `map`. Without a spec in the
   * document, the constructor's empty list gives 0.
   */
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

  // The 0 of "odd" comes from that empty list, as its own findings can't be read. The object after
  // it keeps its count.
  expect((await api.list()).map((report) => [report.getName(), report.count])).toEqual([
    ["odd", 0],
    ["sound", 1],
  ]);
  expect(logWarn).toHaveBeenCalledOnce();
});
