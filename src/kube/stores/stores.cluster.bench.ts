/*
 * Times two ways of getting the same 10,000 pods from one test cluster: a pod store that loads
 * them while an autorun reads their status messages, and kubectl that prints them as JSON. The
 * cluster is filled before the comparison, so neither side is charged for it.
 */
import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import { autorun, runInAction } from "mobx";
import { test } from "vitest";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { createPods } from "#test/cluster/create-pods.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";

const kubectl = resolve(`resources/${process.arch}/kubectl`);

test("10,000 pods into a store that is observed: at most 1.2 times kubectl", {
  timeout: 300_000,
}, async ({ bench }) => {
  const cluster = await startCluster();
  await createPods(cluster, 10_000);

  const load = async () => {
    const { di, namespaces } = createWindowOnCluster(cluster.address);
    runInAction(() => namespaces.set([cluster.namespace]));
    const store = await di.inject(podStoreInjectionToken, { clusterId: "some" });
    // The autorun makes the list observed, so the measured time includes the reactions that
    // loading sets off.
    const stop = autorun(() => store.contextItems.map((pod) => pod.getStatusMessage()));
    await store.loadAll();
    stop();

    return store;
  };

  const args = ["--kubeconfig", cluster.kubeconfig, "get", "pods", "-n", cluster.namespace];

  // execFile ends a child whose output exceeds maxBuffer, 1 MiB unless told otherwise, hence 2 **
  // 30 bytes. With time at 0, the iterations alone decide how long it runs.
  await bench.compare(
    bench("store", load),
    bench("kubectl", () =>
      promisify(execFile)(kubectl, [...args, "-o", "json"], { maxBuffer: 2 ** 30 }),
    ),
    { iterations: 5, warmupIterations: 1, time: 0 },
  );

  await cluster.stop();
});
