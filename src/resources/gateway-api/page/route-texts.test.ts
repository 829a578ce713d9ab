/*
 * Checks the texts that the route details derive: the lines that describe a filter, and the single
 * word that sums up what a route's gateways report.
 */
import { expect, it } from "vitest";
import type { RouteFilter } from "#kube/kinds/gateway-api/route-rule.ts";
import { HTTPRoute } from "#kube/kinds/gateway-api/routes.ts";
import { getHttpRouteFilterLines } from "./filter-lines.ts";
import { getRouteStatus } from "./statuses.ts";

// The last case guards values that are falsy but set: false and 0 must still give lines, so a
// plain truthiness check in the code under test would fail here.
it.each<[Omit<RouteFilter, "type">, readonly string[]]>([
  [
    {
      requestHeaderModifier: {
        set: [
          { name: "X", value: "1" },
          { name: "Y", value: "2" },
        ],
        remove: ["Z"],
      },
    },
    ["Set: X=1, Y=2", "Remove: Z"],
  ],
  [{ responseHeaderModifier: { add: [{ name: "X", value: "1" }] } }, ["Resp Add: X=1"]],
  [
    { urlRewrite: { path: { type: "ReplacePrefixMatch", replacePrefixMatch: "/v2" } } },
    ["Path: ReplacePrefixMatch → /v2"],
  ],
  [{ requestRedirect: { scheme: "https", statusCode: 301 } }, ["Scheme: https", "Status: 301"]],
  [{ cors: { allowCredentials: false, maxAge: 0 } }, ["Allow Credentials: false", "Max Age: 0s"]],
])("says what %j does", (filter, lines) => {
  // The type is a made-up one, so the lines have to follow from the fields that are present.
  expect(getHttpRouteFilterLines({ type: "Some", ...filter })).toEqual(lines);
});

const accepted = { type: "Accepted", status: "True" };

// Each inner list holds the conditions of one parent, and the route always names two. "Pending"
// comes from one report for two parents, although that one is good. In the last two cases a single
// bad parent outweighs a good one, whichever comes first.
it.each([
  ["Accepted", [[accepted], [accepted]]],
  ["Pending", [[accepted]]],
  ["Not Accepted", [[accepted], [{ type: "Accepted", status: "False" }]]],
  ["Unresolved", [[accepted, { type: "ResolvedRefs", status: "False" }], [accepted]]],
])("says that a route is %s by the worst of its gateways", (status, parents) => {
  const route = new HTTPRoute({
    spec: { parentRefs: [{ name: "one" }, { name: "two" }] },
    status: { parents: parents.map((conditions) => ({ conditions })) },
  });

  expect(getRouteStatus(route)).toBe(status);
});
