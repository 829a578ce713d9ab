/*
 * Checks that `null` in place of a list is read as an empty one, in both formats that a server may
 * answer in. Each case is a table from path to answer, which the given `get` looks up.
 */
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { readApiResources } from "./read-api-resources.ts";

const pods = { name: "pods", singularName: "pod", namespaced: true, kind: "Pod", shortNames: null };

it.each([
  [
    "one answer",
    {
      "/api": {
        kind: "APIGroupDiscoveryList",
        items: [
          {
            metadata: {},
            versions: [
              {
                version: "v1",
                resources: [{ resource: "pods", scope: "Namespaced", subresources: null }],
              },
              { version: "v2", resources: null },
            ],
          },
          { metadata: { name: "empty" }, versions: null },
        ],
      },
      "/apis": { kind: "APIGroupDiscoveryList", items: null },
    },
  ],
  [
    "many answers",
    {
      "/api": { kind: "APIVersions", versions: ["v1"] },
      "/api/v1": { resources: [pods] },
      "/apis": {
        kind: "APIGroupList",
        groups: [
          { name: "empty", versions: null },
          { name: "other", versions: [{ groupVersion: "other/v1" }] },
        ],
      },
      "/apis/other/v1": { resources: null },
    },
  ],
])("takes null for an empty list, in %s", async (_, answers) => {
  // A path that the table lacks gives `undefined`, on which the reader throws, so an unexpected
  // request fails the test.
  const found = await readApiResources(async (path) =>
    result.ok((answers as Readonly<Record<string, unknown>>)[path]),
  );

  // The array has to match in length too: nothing may come from `v2`, `empty` or `other/v1`.
  expect(found).toMatchObject({ isOk: true, value: [{ resource: "pods", servedIn: "v1" }] });
});
