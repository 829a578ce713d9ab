/*
 * Checks that the path of an object or collection survives being read into parts and written back,
 * and that other paths give nothing.
 */
import { expect, it } from "vitest";
import { createKubeApiURL, parseKubeApi } from "./paths.ts";

it.each([
  ["/api/v1/pods", { apiGroup: "", apiVersionWithGroup: "v1", resource: "pods" }],
  [
    "/apis/apps/v1/deployments",
    { apiGroup: "apps", apiVersionWithGroup: "apps/v1", resource: "deployments" },
  ],
  ["/api/v1/namespaces/default", { resource: "namespaces", name: "default" }],
  ["/api/v1/namespaces/default/pods", { resource: "pods", namespace: "default" }],
  ["/api/v1/namespaces/a/pods/b", { resource: "pods", namespace: "a", name: "b" }],
  ["/apis/g/v1/namespaces/ns/things", { resource: "things", namespace: "ns" }],
  ["/apis/rbac/v1/clusterroles/a%3Fb%2Fc:d", { resource: "clusterroles", name: "a?b/c:d" }],
])("reads and writes %s", (path, parts) => {
  const parsed = parseKubeApi(`https://some.host${path}?limit=1`);

  // Compares only the parts that a row names. The path written back on the next line covers the
  // rest.
  expect(parsed).toMatchObject(parts);
  expect(parsed && createKubeApiURL(parsed)).toBe(path);
});

// One segment too many, as in "b/log", or an empty one after a last slash fits no shape.
it.each(["", "/api/v1/pods/", "/api/v1", "/version", "/api/v1/namespaces/a/pods/b/log"])(
  'reads nothing from "%s"',
  (path) => {
    expect(parseKubeApi(path)).toBeUndefined();
  },
);
