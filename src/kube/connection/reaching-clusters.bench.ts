/*
 * Measures what the way through the proxies costs compared with asking the cluster directly. The
 * cluster runs in a child process and downloads run in a worker, so neither shares an event loop
 * with main, whose proxying is being measured. The setup starts the cluster, waits for its
 * kubeconfig, connects the processes and reads from the kubeconfig written for programs how to get
 * through. The benchmarks then run one after another, with the open watches last because they
 * burden all that follows.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { MessageChannel, Worker } from "node:worker_threads";
import { onTestFinished, test } from "vitest";
import { parse } from "yaml";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { requestClusterDeactivationInjectionToken } from "#kube/clusters/contracts.ts";
import { readKubeconfig } from "#test/cluster/kubeconfigs.ts";
import type { Download } from "./client.fixture.ts";
import { clusterId, startProcesses } from "./processes.fixture.ts";

// The cluster, main and who asks are as far apart as they are in the application.

const start = async () => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-bench-"));
  const client = new Worker(new URL("./client.fixture.ts", import.meta.url));

  // Each download gets a channel of its own, so answers of downloads that run at the same time
  // cannot be mixed up. The port has to be in the transfer list, or postMessage throws.
  const download = async (wanted: Download) => {
    const { port1: answer, port2: port } = new MessageChannel();
    client.postMessage({ wanted, port }, [port]);
    await once(answer, "message");
    answer.close();
  };

  const parameters = ["test/cluster/run-cluster.ts", "--pods", "5000"];
  const cluster = spawn(process.execPath, parameters, { stdio: ["ignore", "pipe", "inherit"] });
  // Registered first and therefore run last: the worker is stopped and the cluster deactivated
  // before its process is killed and the folder removed.
  onTestFinished(async () => {
    cluster.kill();
    await rm(folder, { recursive: true, force: true });
  });
  // The first line that the child prints is taken as the path of its kubeconfig. Until it comes,
  // nothing else can start.
  const [kubeconfig] = await once(createInterface(cluster.stdout), "line");
  const direct = readKubeconfig(kubeconfig);

  const processes = await startProcesses(folder, kubeconfig);
  onTestFinished(async () => void (await client.terminate()));
  const ensureKubeconfig = processes.main.inject(ensureKubeconfigFileInjectionToken, clusterId);
  const ours = unwrapResult(await ensureKubeconfig({ signal: new AbortController().signal }));
  const { clusters, users } = parse(readFileSync(ours, "utf8"));
  // The kubeconfig names the host that the certificate is made out to apart from the address, so
  // both have to reach the client.
  const { server, "tls-server-name": servername, ...security } = clusters[0].cluster;
  const { username, password } = users[0].user;
  // Basic authentication wants name and password joined by a colon in base64: "a" and "b" become
  // "YTpi".
  const login = Buffer.from(`${username}:${password}`).toString("base64");
  // The kubeconfig holds the certificate in base64, while Node's TLS takes the PEM text.
  const ca = Buffer.from(security["certificate-authority-data"], "base64").toString();

  return {
    directly: (path: string) => download({ address: direct.server + path, security: direct.login }),
    throughProxies: (path: string) =>
      download({
        address: server + path,
        security: { ca, servername },
        headers: { authorization: `Basic ${login}` },
      }),
    connectAnew: async () => {
      await processes.window.inject(requestClusterDeactivationInjectionToken)(clusterId);
      // The clock starts after the deactivation, and the duration given back replaces the measured
      // one, so only connecting counts.
      const begin = performance.now();
      await processes.connect();

      return { overriddenDuration: performance.now() - begin };
    },
  };
};

test("reaching a cluster", { timeout: 120_000 }, async ({ bench }) => {
  const { directly, throughProxies, connectAnew } = await start();

  // At most twice the time.
  await bench.compare(
    bench("5000 pods, directly", () => directly("/api/v1/pods")),
    bench("5000 pods, through the proxies", () => throughProxies("/api/v1/pods")),
  );

  // At most 3 ms more.
  await bench.compare(
    bench("one object, directly", () => directly("/api/v1/namespaces/default")),
    bench("one object, through the proxies", () => throughProxies("/api/v1/namespaces/default")),
  );

  // At most 1 s.
  await bench("connecting", connectAnew).run();

  // The promises are dropped on purpose, since awaiting a watch would block for good. They stay
  // open until the worker is terminated at the end of the test.
  for (let watches = 0; watches < 300; watches += 1) {
    // None of them ends.
    void throughProxies("/api/v1/namespaces?watch=true");
  }

  // At most 50 ms.
  await bench("one object, while 300 watches are open", () =>
    throughProxies("/api/v1/namespaces/default"),
  ).run();
});
