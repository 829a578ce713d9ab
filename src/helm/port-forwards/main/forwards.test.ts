/*
 * Tests the forwards of main with a script in place of kubectl. The script really listens, answers
 * with its process id and appends its arguments to a file, so a changed id proves that a new
 * process serves the port, and the file tells how often and with what it was started. Each test
 * gets its own folder and containers, and timers run ten times faster than in the application.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { chmod, readFile, writeFile } from "node:fs/promises";
import { type AddressInfo, createServer } from "node:net";
import { join } from "node:path";
import { runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { getLoopbackAddresses } from "#core/utilities/main/loopback-addresses.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  clusterIsReplacedChannel,
  ensureKubeconfigFileInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { getPodInjectionToken, Pod } from "#kube/kinds/pod/pod.ts";
import { getKubectlBinaryPathInjectionToken } from "#kube/kubectl/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { portForwardEndedChannel } from "../contracts.ts";
import { portForwardsMainFeature } from "./feature.ts";
import { portForwardsInjectable } from "./forwards.ts";

/** Forwards to nothing. It writes down each start, and ends when it is asked for "/end". Then its pod is gone. */
const kubectl = `#!${process.execPath}
const { appendFileSync, existsSync, writeFileSync } = require("node:fs");
const [kind, port] = process.argv.at(-2).split("/");
appendFileSync(__dirname + "/starts", process.argv.slice(2).join(" ") + "\\n");
if (port === "gone" || (kind === "pod" && existsSync(__dirname + "/ended"))) { console.error('Error from server (NotFound): pods "gone" not found'); process.exit(1); }
const answer = (request, response) => {
  response.end(String(process.pid));
  if (request.url === "/end") { writeFileSync(__dirname + "/ended", ""); process.exit(1); }
};
const listen = (port, [address, ...others]) => {
  const server = require("node:http").createServer(answer).listen(port, address, () => {
    const { port } = server.address();
    console.log("Forwarding from " + (address === "::1" ? "[::1]" : address) + ":" + port + " -> 80");
    others.length && listen(port, others);
  });
  server.on("error", () => { console.error("Unable to listen on port " + port); process.exit(1); });
};
const addresses = process.argv.find((each) => each.startsWith("--address="))?.slice(10).split(",");
listen(Number(process.argv.at(-1).split(":")[0]), addresses ?? ["127.0.0.1"]);
`;

const target = {
  clusterId: "some-cluster",
  kind: "service",
  namespace: "shop",
  name: "web",
  port: 80,
  forwardPort: 0,
};

let folder: string;
let main: Container;
let window: Container;

/**
 * One line for each start, oldest first. It rejects while nothing has been started, as the file
 * doesn't exist yet.
 */
const readStarts = async () => (await readFile(join(folder, "starts"), "utf8")).trim().split("\n");

/**
 * Rejects when nobody listens on the port. Callers turn that into "free" where the port should
 * close, or into the old process id where they wait for a new one.
 */
const ask = async (port: number, path = "/") =>
  (await fetch(`http://127.0.0.1:${port}${path}`)).text();

beforeEach(async () => {
  folder = await createTemporaryFolder();
  await writeFile(join(folder, "kubectl"), kubectl);
  await chmod(join(folder, "kubectl"), 0o755);

  ({ main, window } = await connectClusterProcesses({
    folder,
    main: [portForwardsMainFeature],
    window: [],
    prepare: (di) => {
      substitute(di, ensureKubeconfigFileInjectionToken, async () => result.ok("/config"));
      substitute(di, getKubectlBinaryPathInjectionToken, async () => join(folder, "kubectl"));
      // The pause of 3 seconds before a restart becomes 300 ms, and the 10 seconds between looks
      // at a pod become 1 second. The waits in the tests are chosen to match.
      substitute(di, setControlledTimeoutInjectionToken, (callback, milliseconds) => {
        const timer = setTimeout(callback, milliseconds / 10);

        return () => clearTimeout(timer);
      });
    },
  }));
});

it("forwards a port once for all who ask, and on the same port after kubectl has ended", async () => {
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);

  // The second call comes before the first has started anything, yet finds its entry. Its wish for
  // port 8080 has no effect, since the target is forwarded already.
  const [{ port }, ...others] = await Promise.all([
    forwards.open(target),
    forwards.open({ ...target, forwardPort: 8080 }),
  ]);
  expect([...others, await forwards.open(target)]).toMatchObject([{ port }, { port }]);
  expect(await readStarts()).toEqual([
    expect.stringMatching(/^--kubeconfig \/config port-forward .*-n shop service\/web 0:80$/),
  ]);

  // The script answers with its id and then exits. The marker that it leaves behind refuses pods
  // only, so this service can be served again.
  const first = await ask(port, "/end");
  // A failed request counts as the old id, so the poll ends only once another process answers.
  await expect.poll(() => ask(port).catch(() => first)).not.toBe(first);
  // The first start asked for port 0. The restart asks for the port that was found then, so
  // addresses in use stay valid.
  expect((await readStarts())[1]).toMatch(`${port}:80`);

  forwards.stop(target);
  await expect.poll(() => ask(port).catch(() => "free")).toBe("free");
  // Longer than the shortened pause of 300 ms, so a wrong restart would have written its line by
  // now.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(await readStarts()).toHaveLength(2);
});

it("leaves a cluster alone from when the user disconnects it until he connects it again", async () => {
  const status = main.inject(clusterConnectionStatusInjectionToken, target.clusterId);
  // Must come before the forward is opened: whether it heeds a later disconnect is decided once,
  // from the status at its creation.
  runInAction(() => status.set("access-granted"));
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);
  const { port } = await forwards.open(target);

  runInAction(() => status.set("disconnected"));
  const first = await ask(port, "/end");
  // Twice the shortened pause: the restart is due by now, but waits for the cluster and has not
  // run kubectl.
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(await readStarts()).toHaveLength(1);

  runInAction(() => status.set("access-granted"));
  await expect.poll(() => ask(port).catch(() => first)).not.toBe(first);
});

it("goes on with the pod that a deployment has put in the place of another", async () => {
  const pod = new Pod({
    metadata: {
      labels: { "pod-template-hash": "5b7c9" },
      ownerReferences: [{ apiVersion: "apps/v1", kind: "ReplicaSet", name: "web-5b7c9", uid: "" }],
    },
  });
  // The label and the owner of this pod lead to the deployment "web", which open gives back along
  // with the port.
  substitute(main, getPodInjectionToken, async () => result.ok(pod));
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);
  const podTarget = { ...target, kind: "pod", name: "web-5b7c9-x" };
  const { port, deployment } = await forwards.open(podTarget);

  // From here on the script refuses each pod as not found, but still serves a deployment.
  const first = await ask(port, "/end");

  // This takes two restarts: the first is told that the pod is gone and switches to the
  // deployment, the second connects to it. Hence the longer timeout.
  await expect.poll(() => ask(port).catch(() => first), { timeout: 3_000 }).not.toBe(first);
  expect((await readStarts()).at(-1)).toMatch(`deployment/web ${port}:80`);

  // So does the next run of the application, which finds no such pod any more.
  forwards.stopAll();
  // Here the pod is refused at the very first start. As the saved deployment is given, the forward
  // turns to it at once, without the pause of a restart.
  const next = await forwards.open({ ...podTarget, deployment });
  expect(await ask(next.port)).not.toBe(first);
});

it("ends once what it leads to is gone for good, and tells so", async () => {
  const ended: unknown[] = [];
  // With no pod to read, no deployment is found, so the forward has nothing to go on with.
  substitute(main, getPodInjectionToken, async () => result.error(new Error("alone")));
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);
  window.register(
    getMessageChannelListenerInjectable({
      id: "test",
      channel: portForwardEndedChannel,
      getHandler: () => (message) => void ended.push(message),
    }),
  );
  const { port } = await forwards.open({ ...target, kind: "pod" });

  await ask(port, "/end");

  // The refused restart stops the forward and sends the message from main to the window.
  await expect
    .poll(() => ended, { timeout: 3_000 })
    .toEqual([expect.objectContaining({ name: "web", reason: 'The cluster has no pod "web".' })]);
  // The two starts are the one that worked and the restart that was refused. After 600 ms a third
  // would have shown.
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(await readStarts()).toHaveLength(2);
});

it("never goes on with another cluster that has taken the place of its own", async () => {
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);
  const { port } = await forwards.open(target);
  // Same kind, namespace, name and port, but the cluster is part of the key, so this is a forward
  // of its own and must outlive the other.
  const other = await forwards.open({ ...target, clusterId: "other" });

  main.inject(sendMessageToChannelInjectionToken)(clusterIsReplacedChannel, target.clusterId);

  await expect.poll(() => ask(port).catch(() => "free")).toBe("free");
  expect(await ask(other.port)).toMatch(/\d/);
});

it("ends soon after its pod has gone, also when nobody uses the port", async () => {
  let pod: unknown = result.ok(new Pod({ metadata: {} }));
  substitute(main, getPodInjectionToken, async () => pod as never);
  const forwards = main.inject(portForwardsInjectable);
  onTestFinished(forwards.stopAll);
  const { port } = await forwards.open({ ...target, kind: "pod" });

  // Writing the marker directly leaves the process running, unlike a request for "/end". Only the
  // regular look at the pod can end it now.
  await writeFile(join(folder, "ended"), "");
  pod = result.error({ status: 404 });

  // The port is free as soon as the process is killed, about 300 ms before the refused restart
  // writes its line. The long interval gives that second start time to be recorded.
  await expect.poll(() => ask(port).catch(() => "free"), { interval: 2_000 }).toBe("free");
  expect(await readStarts()).toHaveLength(2);
});

it.runIf(getLoopbackAddresses().length > 1)(
  "forwards no port of which another program has one of the addresses",
  async () => {
    const neighbour = createServer().listen(0, "::1");
    onTestFinished(() => void neighbour.close());
    await once(neighbour, "listening");
    const { port } = neighbour.address() as AddressInfo;

    await expect(
      main.inject(portForwardsInjectable).open({ ...target, forwardPort: port }),
    ).rejects.toThrow(`Another program uses port ${port} on this computer.`);
  },
);

it("says why a port can't be forwarded, and tries again when asked to", async () => {
  const forwards = main.inject(portForwardsInjectable);
  const open = () => forwards.open({ ...target, kind: "pod", name: "gone" });

  await expect(open()).rejects.toThrow('The cluster has no pod "gone".');
  // A failed start leaves no entry behind. Otherwise this call would get the first rejection
  // again, and kubectl would have run only once.
  await expect(open()).rejects.toThrow();
  expect(await readStarts()).toHaveLength(2);
});

// Needs a separate process, because the test can't kill itself. SIGKILL leaves that process no
// chance to clean up.
it("ends what it has started, even when the application is killed", async () => {
  const application = spawn(process.execPath, [
    "--input-type=module",
    "--eval",
    `import { spawn } from "node:child_process";
     import { getSpawnWithApplication } from ${JSON.stringify(join(import.meta.dirname, "spawn-with-application.ts"))};
     getSpawnWithApplication(spawn, false)(${JSON.stringify(join(folder, "kubectl"))}, ["service/web", "0:80"])
       .stdout.pipe(process.stdout);`,
  ]);
  const [announced] = await once(application.stdout, "data");
  const port = Number(/:(\d+)/.exec(String(announced))?.[1]);
  // Proves that the port answers before the kill; otherwise "free" below would mean nothing.
  await ask(port);

  application.kill("SIGKILL");

  await expect.poll(() => ask(port).catch(() => "free")).toBe("free");
});
