import { expect, it } from "vitest";
import { Service } from "#kube/kinds/service/service.ts";
import { findLocalRegistry } from "./local-registry.ts";

const services = [
  new Service({
    metadata: { name: "web", namespace: "shop" },
    spec: { clusterIPs: ["10.0.0.2"], ports: [{ port: 80, nodePort: 32001 }] },
  }),
  new Service({
    metadata: { name: "registry", namespace: "tools" },
    spec: { clusterIPs: ["10.0.0.3"], ports: [{ port: 5000, nodePort: 32000 }] },
  }),
];

// The undefined rows swap the two kinds of port, or use a host name that belongs to no service.
it.each([
  ["localhost", 32000, "registry"],
  ["127.0.0.1", 32000, "registry"],
  ["10.0.0.3", 5000, "registry"],
  ["10.0.0.2", 80, "web"],
  ["localhost", 5000, undefined],
  ["10.0.0.3", 32000, undefined],
  ["reg.corp", 5000, undefined],
])("finds the service of the cluster behind %s:%i", (registry, port, name) => {
  expect(findLocalRegistry(services, { registry, port })?.name).toBe(name);
});
