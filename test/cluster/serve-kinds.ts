/*
 * Creates a custom resource definition for each given kind and waits until the cluster serves it,
 * so a caller can create objects as soon as the promise resolves.
 */
import { setTimeout } from "node:timers/promises";
import type { TestCluster } from "./start-cluster.ts";

/** Has the cluster serve kinds of an add-on, whose objects may hold anything. */
export const serveKinds = async (
  cluster: TestCluster,
  [group, version]: readonly [group: string, version: string],
  ...kinds: readonly string[]
) => {
  for (const kind of kinds) {
    // `Widget` gives `widgets`. The definition's name has to be this plural and the group, joined
    // by a dot.
    const plural = `${kind.toLowerCase()}s`;

    await cluster.create({
      apiVersion: "apiextensions.k8s.io/v1",
      kind: "CustomResourceDefinition",
      metadata: { name: `${plural}.${group}` },
      spec: {
        group,
        names: { kind, plural, singular: kind.toLowerCase() },
        scope: "Namespaced",
        versions: [
          {
            name: version,
            served: true,
            storage: true,
            subresources: { status: {} },
            schema: {
              openAPIV3Schema: { type: "object", "x-kubernetes-preserve-unknown-fields": true },
            },
          },
        ],
      },
    });

    // The cluster accepts a definition before it serves the path, so this asks again every 100
    // milliseconds.
    while ((await cluster.request("GET", `/apis/${group}/${version}/${plural}`)).code !== 200) {
      await setTimeout(100);
    }
  }
};
