/*
 * Checks how references without a namespace or a kind are read, on objects built from plain
 * manifests without a cluster.
 */
import { expect, it } from "vitest";
import { BackendTLSPolicy } from "./backend-tls-policy.ts";
import { ListenerSet } from "./listener-set.ts";
import { HTTPRoute } from "./routes.ts";

const metadata = { name: "some", namespace: "a" };

it("finds the gateways of routes and listener sets in their own namespace unless they name another", () => {
  // The object lies in namespace "a", so the first two references mean the same gateway and lose
  // their prefix, while the third keeps "b/". No reference leads to "c".
  const parentRefs = [
    { name: "gw" },
    { name: "gw", namespace: "a" },
    { name: "gw", namespace: "b" },
  ];
  const route = new HTTPRoute({ metadata, spec: { parentRefs } });
  const listenerSet = new ListenerSet({ metadata, spec: { parentRef: { name: "gw" } } });

  expect(route.getParentGatewayNames()).toEqual(["gw", "gw", "b/gw"]);
  expect(["a", "b", "c"].map((namespace) => route.hasParent({ name: "gw", namespace }))).toEqual([
    true,
    true,
    false,
  ]);
  expect(["a", "b"].map((namespace) => listenerSet.isParentOf({ name: "gw", namespace }))).toEqual([
    true,
    false,
  ]);
});

// The first row gives both sources of certificates to prove that the references win. The ConfigMap
// among the targets must vanish from the service names in each row.
it.each([
  ["caCertificateRefs", { caCertificateRefs: [{ name: "ca" }], wellKnownCACertificates: "System" }],
  ["System", { wellKnownCACertificates: "System" }],
  ["<none>", {}],
])("validates services by %s", (mode, validation) => {
  const targetRefs = [
    { name: "web", sectionName: "https" },
    { kind: "ConfigMap", name: "x" },
  ];
  const policy = new BackendTLSPolicy({ metadata, spec: { validation, targetRefs } });

  expect(policy.getValidationMode()).toBe(mode);
  expect(policy.getTargetServiceNames()).toEqual(["web/https"]);
});
