/*
 * Compares the cost of one search over the same 10,000 items by names, by more fields and by a
 * regular expression. Each run goes through `applySearchFilter`, so building the test for the
 * search is measured along with applying it.
 */
import { test } from "vitest";
import { applySearchFilter } from "./search.ts";

const pods = Array.from({ length: 10_000 }, (_, index) => ({
  name: `web-frontend-${index}-x7k2p`,
  namespace: `team-${index % 50}`,
  labels: ["app=web", `shard=${index % 100}`],
}));

type Pod = (typeof pods)[number];

test("filtering 10,000 items by a search text", async ({ bench }) => {
  const names = [(pod: Pod) => pod.name];
  const fields = [...names, (pod: Pod) => pod.namespace, (pod: Pod) => pod.labels];

  await bench.compare(
    bench("their names", () => {
      applySearchFilter({ items: pods, searchFilters: names, searchText: "Front 10" });
    }),
    bench("all their fields", () => {
      applySearchFilter({ items: pods, searchFilters: fields, searchText: "Front 10" });
    }),
    bench("their names by a regular expression", () => {
      // Requires "10" to come after "front", while the words of the other searches may stand in
      // any order.
      applySearchFilter({
        items: pods,
        searchFilters: names,
        searchText: "front.*10",
        regExpEnabled: true,
      });
    }),
  );
});
