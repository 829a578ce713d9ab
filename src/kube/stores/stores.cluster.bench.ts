import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import { autorun, runInAction } from "mobx";
import { test } from "vitest";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";

const kubectl = resolve(`resources/${process.arch}/kubectl`);

/** As large as those of a usual cluster. */
const getPod = (index: number) => ({
  apiVersion: "v1",
  kind: "Pod",
  metadata: {
    name: `pod-${index}`,
    labels: { app: `app-${index % 100}`, "pod-template-hash": "5d78c9869d" },
  },
  spec: {
    schedulerName: "none",
    containers: ["main", "proxy"].map((name) => ({
      name,
      image: `registry.example.com/some/${name}:1.2.3`,
      env: Array.from({ length: 10 }, (_, number) => ({
        name: `SOME_VARIABLE_${number}`,
        value: `some value of the variable ${number}`,
      })),
      resources: { requests: { cpu: "100m", memory: "128Mi" } },
    })),
  },
});

test("10,000 pods into a store that is observed: at most 1.2 times kubectl", {
  timeout: 300_000,
}, async ({ bench }) => {
  const cluster = await startCluster();
  const remaining = Array.from({ length: 10_000 }, (_, index) => index);

  await Promise.all(
    Array.from({ length: 32 }, async () => {
      for (let next = remaining.pop(); next !== undefined; next = remaining.pop()) {
        await cluster.create(getPod(next));
      }
    }),
  );

  const load = async () => {
    const { di, namespaces } = createWindowOnCluster(cluster.address);
    runInAction(() => namespaces.set([cluster.namespace]));
    const store = await di.inject(podStoreInjectionToken, { clusterId: "some" });
    const stop = autorun(() => store.contextItems.map((pod) => pod.getStatusMessage()));
    await store.loadAll();
    stop();

    return store;
  };

  const args = ["--kubeconfig", cluster.kubeconfig, "get", "pods", "-n", cluster.namespace];

  await bench.compare(
    bench("store", load),
    bench("kubectl", () =>
      promisify(execFile)(kubectl, [...args, "-o", "json"], { maxBuffer: 2 ** 30 }),
    ),
    { iterations: 5, warmupIterations: 1, time: 0 },
  );

  await cluster.stop();
});
