/*
 * Runs the port forwards of main with the kubectl from the resources folder against a cluster
 * started for the test. It first opens a forward that works, then provokes failures one by one and
 * checks the message for each. Those messages come from matching kubectl's own words, so this is
 * where a kubectl that phrases its errors differently shows up.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { resolve } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { getKubectlBinaryPathInjectionToken } from "#kube/kubectl/contracts.ts";
import { hasContainers, startCluster } from "#test/cluster/start-cluster.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { portForwardsMainFeature } from "./feature.ts";
import { portForwardsInjectable } from "./forwards.ts";

it.runIf(hasContainers)(
  "understands what the shipped kubectl says",
  async () => {
    const cluster = await startCluster();
    onTestFinished(cluster.stop);
    const { main } = await connectClusterProcesses({
      folder: await createTemporaryFolder(),
      main: [portForwardsMainFeature],
      window: [],
      prepare: (di) => {
        substitute(di, ensureKubeconfigFileInjectionToken, async () =>
          result.ok(cluster.kubeconfig),
        );
        substitute(di, getKubectlBinaryPathInjectionToken, async () =>
          resolve("resources", process.arch, "kubectl"),
        );
      },
    });
    const forwards = main.inject(portForwardsInjectable);
    // Ends the kubectl processes even when an expectation below fails.
    onTestFinished(forwards.stopAll);

    await cluster.create({
      apiVersion: "v1",
      kind: "Pod",
      metadata: { name: "web", labels: { app: "web" } },
      spec: { containers: [{ name: "web", image: "web", ports: [{ containerPort: 80 }] }] },
    });
    const ports = [{ port: 80 }];

    // Both services exist, but no pod carries the label app=nobody, so the second one has nothing
    // behind it.
    for (const app of ["web", "nobody"]) {
      const spec = { selector: { app }, ports };
      await cluster.create({ apiVersion: "v1", kind: "Service", metadata: { name: app }, spec });
    }

    const open = (target: object) =>
      forwards.open({
        clusterId: "some-cluster",
        kind: "service",
        namespace: cluster.namespace,
        name: "web",
        port: 80,
        forwardPort: 0,
        ...target,
      });
    // Its pod takes a moment to run.
    const { port } = await vi.waitFor(() => open({}), { timeout: 30_000, interval: 200 });
    expect(await (await fetch(`http://127.0.0.1:${port}`)).text()).toContain("web");

    const other = createServer().listen(0, "127.0.0.1");
    onTestFinished(() => void other.close());
    await once(other, "listening");
    const { port: taken } = other.address() as AddressInfo;

    // The kind matters: service "web" with port 80 already runs, and asking for it again would
    // return that forward whatever the forwardPort. As a pod it has another key and really starts.
    await expect(open({ kind: "pod", forwardPort: taken })).rejects.toThrow(
      `Another program uses port ${taken}`,
    );
    // Kubectl announces a pod's port without knowing whether anything listens on it. The refusal
    // comes only with the first connection, which the start makes itself while probing the port.
    await expect(open({ kind: "pod", port: 81 })).rejects.toThrow("Nothing answers on port 81");
    await expect(open({ port: 81 })).rejects.toThrow('The service "web" has no port 81');
    await expect(open({ name: "nobody" })).rejects.toThrow(
      'No pod runs behind the service "nobody"',
    );
    await expect(open({ kind: "pod", name: "gone" })).rejects.toThrow('has no pod "gone"');
  },
  60_000,
);
