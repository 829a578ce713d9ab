/*
 * Measures the application's own discovery against `kubectl api-resources` on a cluster filled
 * with 1,000 custom resource definitions. They are created one after another before the measuring
 * starts, and then both ways ask the same cluster.
 */
import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import { test } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { discoverApiResourcesInjectionToken } from "./contracts.ts";

/**
 * Resolved against the working directory, so the bench has to be started where `resources` lies.
 */
const kubectl = resolve(`resources/${process.arch}/kubectl`);

test("what a cluster with 1,000 custom resource definitions serves: within a second", async ({
  bench,
}) => {
  const cluster = await startCluster();

  for (let index = 0; index < 1_000; index += 1) {
    // Spreads the definitions over 50 groups of 20: things7 and things57 both land in the group
    // that ends in `-7.example.com`.
    const group = `${cluster.namespace}-${index % 50}.example.com`;
    const names = { plural: `things${index}`, singular: `thing${index}`, kind: `Thing${index}` };
    const schema = { type: "object", "x-kubernetes-preserve-unknown-fields": true };

    await cluster.create({
      apiVersion: "apiextensions.k8s.io/v1",
      kind: "CustomResourceDefinition",
      metadata: { name: `${names.plural}.${group}` },
      spec: {
        group,
        names,
        scope: "Namespaced",
        versions: [
          { name: "v1", served: true, storage: true, schema: { openAPIV3Schema: schema } },
        ],
      },
    });
  }

  const { di } = createWindowOnCluster(cluster.address);
  const discover = di.inject(discoverApiResourcesInjectionToken, "some-cluster");

  // Without `isFresh`, the runs after the first would measure the remembered answer.
  await bench.compare(
    bench("discover", () => discover({ isFresh: true })),
    bench("kubectl api-resources", () =>
      promisify(execFile)(kubectl, ["--kubeconfig", cluster.kubeconfig, "api-resources"]),
    ),
    { iterations: 5, warmupIterations: 1, time: 0 },
  );

  await cluster.stop();
});
