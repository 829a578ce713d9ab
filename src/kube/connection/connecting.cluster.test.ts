/*
 * Connects the application's processes to a test cluster and checks what windows are told, which
 * logins work, and what happens when servers, programs or identities change. Each test gets a
 * fresh cluster and folder, writes a kubeconfig or takes the cluster's own, starts the processes
 * with it, and then asks through the returned functions. Since state reaches windows with some
 * delay, changes that nobody awaits are polled for. Servers, relays and fake clocks are undone by
 * callbacks that each test registers as soon as it has made them.
 */
import { execFile, execFileSync } from "node:child_process";
import { once } from "node:events";
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { rm, symlink, writeFile } from "node:fs/promises";
import { createServer as createHttpServer } from "node:http";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import { autorun, runInAction } from "mobx";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { parse, stringify } from "yaml";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  ensureKubeconfigFileInjectionToken,
  whyClusterCouldNotConnectInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { requestClusterDeactivationInjectionToken } from "#kube/clusters/contracts.ts";
import {
  clusterAccessibleNamespacesPreferencesInjectionToken,
  clusterHttpsProxyPreferenceInjectionToken,
} from "#kube/clusters/preferences/contracts.ts";
import { ensureClusterKubeconfigInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { readKubeconfig, writeKubeconfig } from "#test/cluster/kubeconfigs.ts";
import { serveKinds } from "#test/cluster/serve-kinds.ts";
import { hasContainers, startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { clusterId, kubectl, startProcesses } from "./processes.fixture.ts";

/**
 * Both are replaced before each test, so helpers must read them when called, and not when this
 * module loads.
 */
let cluster: TestCluster;
let folder: string;

beforeEach(async () => {
  [cluster, folder] = await Promise.all([startCluster(), createTemporaryFolder()]);
  // Registered first. Vitest runs these callbacks in reverse order, so the cluster stops after
  // whatever the test itself has registered.
  onTestFinished(cluster.stop);
});

/**
 * Lists the direct children of this process, one per line, with the process id in front. Parsing
 * stops at the first character that is no digit, so "  4711 /path/program" gives 4711.
 */
const findPrograms = () =>
  execFileSync("ps", ["--ppid", String(process.pid), "-o", "pid=,args="], { encoding: "utf8" })
    .split("\n")
    .filter((line) => line.includes("ostrel-k8s-proxy"))
    .map((line) => Number.parseInt(line, 10));

it("connects, and tells windows what the user may see", async () => {
  const { kubeconfig } = await cluster.createUser({
    within: {
      default: [
        { verbs: ["list"], apiGroups: ["apps"], resources: ["deployments"] },
        // As the roles that clusters come with have it. It lets nobody list the cluster's namespaces.
        { verbs: ["list"], apiGroups: [""], resources: ["namespaces"] },
      ],
    },
  });
  const { connect, getState } = await startProcesses(folder, kubeconfig);
  await connect();
  // The known resources depend on what the cluster serves, so one of them is looked for, while the
  // rest of the state has to match exactly.
  const { knownResources, ...state } = getState();

  expect(knownResources).toContain("/api/pods");
  expect(state).toEqual({
    status: "access-granted",
    allowedNamespaces: ["default"],
    resourcesToShow: ["/apis/apps/deployments"],
    isAdmin: false,
    isGlobalWatchEnabled: false,
  });
});

it("finds the rights that a user has in the last of many namespaces", async () => {
  // The numbers run from 10 to 54. As all have two digits, sorting by text keeps their order, and
  // z54 comes last either way.
  const names = Array.from({ length: 45 }, (_, index) => `${cluster.namespace}-z${index + 10}`);
  const last = names.at(-1) as string;

  for (const name of names) {
    await cluster.create({ apiVersion: "v1", kind: "Namespace", metadata: { name } });
  }

  // The user may list namespaces everywhere but pods in a single one, so pods show up only if the
  // rights in that last namespace are looked at too.
  const { kubeconfig } = await cluster.createUser({
    everywhere: [{ verbs: ["list"], apiGroups: [""], resources: ["namespaces"] }],
    within: { [last]: [{ verbs: ["list"], apiGroups: [""], resources: ["pods"] }] },
  });
  const { connect, getState } = await startProcesses(folder, kubeconfig);
  await connect();

  expect(getState()).toMatchObject({
    allowedNamespaces: [last],
    resourcesToShow: ["/api/namespaces", "/api/pods"],
  });
});

it("looks at once into the namespaces that the user names", async () => {
  const { kubeconfig } = await cluster.createUser({
    within: { [cluster.namespace]: [{ verbs: ["list"], apiGroups: [""], resources: ["pods"] }] },
  });
  const { main, connect, getState } = await startProcesses(folder, kubeconfig);
  await connect();
  // The user has no right to list namespaces, and his rights lie in one that nobody has named yet,
  // so there is nothing to show.
  expect(getState().resourcesToShow).toEqual([]);

  const named = main.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
  // The preference is observable and is changed within an action. The test does not connect again,
  // so the change alone has to lead to another look.
  runInAction(() => named.add(cluster.namespace));

  await expect.poll(() => getState().resourcesToShow).toEqual(["/api/pods"]);
});

it("tells within seconds of a kind that is defined meanwhile", async () => {
  const { connect, getState } = await startProcesses(folder, cluster.kubeconfig);
  await connect();
  // The group carries the name of the test's namespace, which keeps it apart from groups of other
  // tests. Kubernetes demands that a definition is named by plural and group, as in
  // gadgets.<group>.
  const group = `${cluster.namespace}.example`;
  const schema = { openAPIV3Schema: { type: "object" } };

  await cluster.create({
    apiVersion: "apiextensions.k8s.io/v1",
    kind: "CustomResourceDefinition",
    metadata: { name: `gadgets.${group}` },
    spec: {
      group,
      scope: "Cluster",
      names: { kind: "Gadget", plural: "gadgets" },
      versions: [{ name: "v1", served: true, storage: true, schema }],
    },
  });

  // The definition came after connecting, and the test does not connect again, so the new kind has
  // to be noticed within five seconds.
  await expect
    .poll(() => getState().resourcesToShow, { timeout: 5_000 })
    .toContain(`/apis/${group}/gadgets`);
});

it("lets kubectl reach the cluster by a kubeconfig without the user's credentials", async () => {
  const { main } = await startProcesses(folder, cluster.kubeconfig);
  const ensureKubeconfig = main.inject(ensureKubeconfigFileInjectionToken, clusterId);
  // The signal is never aborted; the call just needs one.
  const path = unwrapResult(await ensureKubeconfig({ signal: new AbortController().signal }));
  // A kubectl that ends with an error rejects the promise, so tests need to look at the output
  // only.
  const run = async (...options: readonly string[]) =>
    (await promisify(execFile)(kubectl, ["--kubeconfig", path, ...options])).stdout;

  expect(await run("get", "namespace", cluster.namespace, "-o", "name")).toBe(
    `namespace/${cluster.namespace}\n`,
  );
  // A raw path belongs to no resource, so this shows that plain paths get through as well.
  expect(await run("get", "--raw", "/version")).toContain("gitVersion");
  expect(readFileSync(path, "utf8")).not.toContain("client-key");
  // The mask drops the bits for the type of file and leaves the permissions: reading and writing
  // for the owner, nothing for others.
  expect(statSync(path).mode & 0o777).toBe(0o600);
});

it.runIf(hasContainers)("lets kubectl run programs in containers", async () => {
  const { main } = await startProcesses(folder, cluster.kubeconfig);
  const ensureKubeconfig = main.inject(ensureKubeconfigFileInjectionToken, clusterId);
  const path = unwrapResult(await ensureKubeconfig({ signal: new AbortController().signal }));
  const run = async (...options: readonly string[]) => {
    const all = ["--kubeconfig", path, "--namespace", cluster.namespace, ...options];

    return (await promisify(execFile)(kubectl, all)).stdout;
  };
  await run("run", "web", "--image=web", "--restart=Never");
  // A program can be run only in a container that has started, so the test waits until the pod is
  // ready.
  await run("wait", "--for=condition=Ready", "pod/web");

  // Unlike the requests above, this one turns its connection into a stream in both directions,
  // which everything on the way has to carry.
  expect(await run("exec", "web", "--", "echo", "hello")).toBe("hello\n");
});

it("lets programs reach the cluster as the user does, from wherever they run", async () => {
  const path = join(folder, "config");
  const { server, login } = readKubeconfig(cluster.kubeconfig);
  // Written without a login, because the user's entry is replaced below by one with paths of
  // different kinds.
  await writeKubeconfig(path, { name: "one", server, ca: login.ca });
  const config = parse(readFileSync(path, "utf8"));
  const exec = { apiVersion: "client.authentication.k8s.io/v1", command: "./bin/login" };
  // The certificate and the command are relative to the kubeconfig, and the token file is
  // absolute, so that both ways of writing a path are covered.
  config.users[0].user = { "client-certificate": "cert.pem", tokenFile: "/run/token", exec };
  await writeFile(path, stringify(config));
  // Filled in once the file exists. The check is registered before the processes start, because
  // callbacks run in reverse order and this one has to come last.
  let written = "";
  // The application has closed by then. The file holds the user's credentials.
  onTestFinished(() => expect(existsSync(written)).toBe(false));
  const { main } = await startProcesses(folder, path);
  // Only the preference names this proxy. That it appears in the written file shows that
  // preferences are merged into what the user's kubeconfig says.
  runInAction(() =>
    main.inject(clusterHttpsProxyPreferenceInjectionToken, clusterId).set("http://proxy:3128"),
  );
  written = unwrapResult(await main.inject(ensureClusterKubeconfigInjectionToken, clusterId)());
  const { clusters, users } = parse(readFileSync(written, "utf8"));

  expect(clusters[0].cluster).toMatchObject({ server, "proxy-url": "http://proxy:3128" });
  // Relative paths have to be made absolute, since the new file lies in another folder:
  // ./bin/login becomes bin/login in the folder of the original. The absolute path stays as it
  // was.
  expect(users[0].user).toEqual({
    "client-certificate": join(folder, "cert.pem"),
    tokenFile: "/run/token",
    exec: { ...exec, command: join(folder, "bin/login") },
  });
});

it("writes kubeconfigs for programs where nobody else can enter, or put a link in their place", async () => {
  const { main } = await startProcesses(folder, cluster.kubeconfig);
  const ensureKubeconfig = main.inject(ensureKubeconfigFileInjectionToken, clusterId);
  const write = async () =>
    unwrapResult(await ensureKubeconfig({ signal: new AbortController().signal }));
  const elsewhere = await createTemporaryFolder();
  // The first write shows which directory is used. Its mode has to be read before the directory is
  // removed.
  const own = dirname(await write());
  const { mode } = statSync(own);
  await rm(own, { recursive: true });
  // The same path now is a link that leads to another folder. Writing blindly to the remembered
  // path would put the credentials there.
  await symlink(elsewhere, own);

  expect(mode & 0o777).toBe(0o700);
  expect(own).not.toBe(folder);
  expect(existsSync(await write())).toBe(true);
  // The second write has succeeded, and the folder behind the link is still empty, so the file
  // went to a real directory instead.
  expect(readdirSync(elsewhere)).toEqual([]);
});

describe("reaches the cluster as the user", () => {
  const everything = { verbs: ["*"], apiGroups: ["*"], resources: ["*"] };

  /** Answers what a list gives with such a kubeconfig. */
  const list = async (user: object, fields?: object) => {
    // The processes start once, and the returned function may be called repeatedly, so a test can
    // change a login between two requests.
    const { fetch } = await startProcesses(folder, await writeOwnKubeconfig(user, fields));

    return async () => (await fetch(`/api/v1/namespaces/${cluster.namespace}/secrets`)).status;
  };

  const writeText = async (name: string, text: string) => {
    // The owner may also execute the file, which a login program needs. The mode counts only when
    // the file is created; later writes keep it.
    await writeFile(join(folder, name), text, { mode: 0o700 });

    // The bare name goes into the kubeconfig, so it works only if it is looked up beside that
    // file.
    return name;
  };

  it("by certificates in files beside the kubeconfig", async () => {
    const { cert, key } = readKubeconfig(cluster.kubeconfig).login;
    const ask = await list({
      "client-certificate": await writeText("cert.pem", cert),
      "client-key": await writeText("key.pem", key),
    });

    expect(await ask()).toBe(200);
  });

  it("by a token in a file that another program renews", async () => {
    const { token } = await cluster.createUser({ everywhere: [everything] });
    const ask = await list({ tokenFile: await writeText("token", "expired") });

    // The text "expired" is no token of this cluster, which answers 401. The same processes then
    // have to read the file again for the next request to succeed.
    expect(await ask()).toBe(401);
    await writeText("token", token);
    expect(await ask()).toBe(200);
  });

  it("by a program, which is asked again once its token has expired", async () => {
    const { token } = await cluster.createUser({ everywhere: [everything] });
    // The token is valid for the cluster but claims to expire at this very moment, so it must not
    // be kept for a second request.
    const credential = { token, expirationTimestamp: new Date().toISOString() };
    // Each run adds a line with its argument to a file and then prints the credential. The file's
    // name is relative, so finding it in the folder also shows where the program ran.
    await writeText(
      "login",
      `#!/bin/sh\necho "$1" >> runs\necho '${JSON.stringify({ status: credential })}'`,
    );
    const apiVersion = "client.authentication.k8s.io/v1";
    const ask = await list({ exec: { apiVersion, command: "./login", args: ["user"] } });

    // The two requests run one after the other, as the second call begins only after the first has
    // been awaited. Two requests make two lines.
    expect([await ask(), await ask()]).toEqual([200, 200]);
    expect(readFileSync(join(folder, "runs"), "utf8")).toBe("user\nuser\n");
  });

  it("at a server that goes by another address, and at no other", async () => {
    const { cert, key } = readKubeconfig(cluster.kubeconfig).login;
    const user = {
      "client-certificate": await writeText("cert.pem", cert),
      "client-key": await writeText("key.pem", key),
    };

    // The certificate of the test cluster holds for the first name and not for the second. With
    // the second, the caller gets 502 instead of an answer from the cluster.
    expect(await (await list(user, { "tls-server-name": "127.0.0.1" }))()).toBe(200);
    expect(await (await list(user, { "tls-server-name": "192.0.2.1" }))()).toBe(502);
  });

  it("behind a proxy", async () => {
    const asked: (string | undefined)[] = [];
    // Node emits this event for CONNECT requests, whose target is a bare host and port. A scheme
    // is put in front so that it can be parsed as a URL.
    const proxy = createHttpServer().on("connect", ({ url }, socket) => {
      asked.push(url);
      const { hostname, port } = new URL(`http://${url}`);
      const cluster = connect(Number(port), hostname, () => {
        // Success is told only once the connection to the cluster stands, as the client begins its
        // TLS handshake right after it.
        socket.write("HTTP/1.1 200 OK\r\n\r\n");
        socket.pipe(cluster).pipe(socket);
      });
      // A socket error that nobody listens to would be thrown and end the test run, and
      // connections may well break while the test closes.
      cluster.on("error", () => {});
      socket.on("error", () => {});
    });
    await once(proxy.listen(0, "127.0.0.1"), "listening");
    onTestFinished(() => void proxy.close());
    const { server, login } = readKubeconfig(cluster.kubeconfig);
    const ask = await list(
      {
        "client-certificate": await writeText("cert.pem", login.cert),
        "client-key": await writeText("key.pem", login.key),
      },
      { "proxy-url": `http://127.0.0.1:${(proxy.address() as AddressInfo).port}` },
    );

    expect(await ask()).toBe(200);
    // Exactly one tunnel was asked for, and it led to the cluster, so the request did not go
    // around the proxy.
    expect(asked).toEqual([new URL(server).host]);
  });
});

/** Its user has the given fields, and its cluster may have further ones. */
const writeOwnKubeconfig = async (user: object, fields: object = {}) => {
  // Always the same file, so a second call replaces the kubeconfig of the first.
  const path = join(folder, "config");
  const { server, login } = readKubeconfig(cluster.kubeconfig);
  await writeKubeconfig(path, { name: "one", server, ca: login.ca });
  const config = parse(readFileSync(path, "utf8"));
  // The fields are added to what is there and replace those of the same name, so the cluster keeps
  // its address and authority.
  Object.assign(config.clusters[0].cluster, fields);
  Object.assign(config.users[0].user, user);
  await writeFile(path, stringify(config));

  return path;
};

it("does nothing to another cluster that has taken over the address, until the user connects that", async () => {
  // Real clusters have it.
  await cluster.request("POST", "/api/v1/namespaces", { metadata: { name: "kube-system" } });
  const { main, window, connect, getState } = await startProcesses(
    folder,
    cluster.kubeconfigOfRoad,
  );
  const whyNot = window.inject(whyClusterCouldNotConnectInjectionToken)(clusterId);
  // Keeps the value observed until the test ends; autorun returns the function that stops it.
  onTestFinished(autorun(() => whyNot.get()));
  await connect();
  const ensureKubeconfig = main.inject(ensureKubeconfigFileInjectionToken, clusterId);
  const path = unwrapResult(await ensureKubeconfig({ signal: new AbortController().signal }));
  const create = (name: string) =>
    promisify(execFile)(kubectl, [
      ...["--kubeconfig", path, "--namespace", cluster.namespace],
      ...["create", "configmap", name],
    ]);
  // Works while the cluster is still the one that was connected, so the later refusal is due to
  // the changed identity alone.
  await create("one");

  // The uid of the kube-system namespace tells clusters apart. The next question for it gets
  // another uid, as if a different cluster stood behind the same address.
  cluster.answerNext(/kube-system$/, 200, JSON.stringify({ metadata: { uid: "another" } }));
  // Nobody takes over within a moment.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 5_000 });
  // Only the date is faked, so real timers go on and polling works. The clock has to be given back
  // for the tests that follow.
  onTestFinished(() => void vi.useRealTimers());
  await expect(create("two")).rejects.toThrow("Another cluster answers now");
  await expect.poll(() => getState().status).toBe("disconnected");
  await expect.poll(() => whyNot.get()).toMatch("Another cluster answers now");
  // Still refused with the same reason: the block lasts until the user connects, and not just for
  // a single request.
  await expect(create("two")).rejects.toThrow("Another cluster answers now");

  await connect();
  // The same kubeconfig works again. A cluster refuses a second object of the same name, so this
  // also proves that neither refused attempt had created one.
  await create("two");
});

it("goes on with a cluster whose gateway does not tell which one it is, and asks once for many changes", async () => {
  // Real clusters have it.
  await cluster.request("POST", "/api/v1/namespaces", { metadata: { name: "kube-system" } });
  const { window, connect, fetch, getState } = await startProcesses(
    folder,
    cluster.kubeconfigOfRoad,
  );
  const path = `/api/v1/namespaces/${cluster.namespace}/configmaps`;
  const create = async (name: string) => {
    const headers = { "content-type": "application/json" };
    const body = JSON.stringify({ metadata: { name } });

    return (await fetch(path, { method: "POST", headers, body })).status;
  };
  // Counts how often the cluster was asked for its identity. Only differences matter, since
  // connecting asks as well.
  const countQuestions = () =>
    cluster.requests.filter((request) => request.path.endsWith("/kube-system")).length;
  // The first connection cannot learn which cluster it is, and changes have to work nevertheless.
  cluster.answerNext(/kube-system$/, 500, "no such path");
  await connect();
  expect(await create("one")).toBe(201);

  // Connecting anew lets the identity be read this time, as no answer is forced for it.
  await window.inject(requestClusterDeactivationInjectionToken)(clusterId);
  await connect();
  // Nobody takes over within a moment.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 5_000 });
  onTestFinished(() => void vi.useRealTimers());
  // Taken after connecting, so that only questions caused by the three changes are counted.
  const asked = countQuestions();
  cluster.answerNext(/kube-system$/, 404, "404 page not found");
  // The three changes begin at the same time and have to share one question. A 404 without a uid
  // is no proof of another cluster, so all of them pass.
  expect(await Promise.all(["two", "three", "four"].map(create))).toEqual([201, 201, 201]);
  expect(countQuestions()).toBe(asked + 1);
  expect(getState().status).toBe("access-granted");
});

it("connects by itself once another program has renewed a refused login", async () => {
  const tokenFile = join(folder, "token");
  await writeFile(tokenFile, "expired");
  const { connect, getState } = await startProcesses(
    folder,
    await writeOwnKubeconfig({ tokenFile }),
  );
  // The refused attempt has to be over before the token is renewed; otherwise it might succeed by
  // itself.
  await expect(connect()).rejects.toThrow("auth-error");

  const everything = { verbs: ["*"], apiGroups: ["*"], resources: ["*"] };
  const { token } = await cluster.createUser({ everywhere: [everything] });
  await writeFile(tokenFile, token);
  // Nothing calls connect again. The changed token file alone has to lead to a new attempt.
  await expect.poll(() => getState().status, { timeout: 10_000 }).toBe("access-granted");
});

// The first login is refused by the cluster. The second fails before that, as its program exits
// with an error, and what it wrote to stderr becomes part of the reason.
it.each([
  { user: { token: "expired" }, reason: "Unauthorized" },
  {
    user: {
      exec: {
        apiVersion: "client.authentication.k8s.io/v1",
        command: "sh",
        args: ["-c", "echo Log in by: login.example >&2; exit 1"],
      },
    },
    reason: '"sh" failed with exit code 1\nLog in by: login.example',
  },
])(
  "says why the user has no access, and connects once he has: $reason",
  async ({ user, reason }) => {
    const path = await writeOwnKubeconfig(user);
    const { window, connect, getState } = await startProcesses(folder, path);
    const whyNot = window.inject(whyClusterCouldNotConnectInjectionToken)(clusterId);
    // The reason is read outside of MobX reactions below, so this observer keeps it alive for the
    // whole test.
    onTestFinished(autorun(() => whyNot.get()));

    await expect(connect()).rejects.toThrow(
      'Could not connect to cluster "some-cluster": auth-error',
    );
    expect(getState().status).toBe("access-denied");
    await expect.poll(() => whyNot.get()).toBe(reason);

    const { server, login } = readKubeconfig(cluster.kubeconfig);
    // The same file now holds a working login. The processes go on running, so connecting again
    // has to read it anew.
    await writeKubeconfig(path, { name: "one", server, ca: login.ca }, login);
    await connect();
    expect(getState().status).toBe("access-granted");
  },
);

it("starts one new program for all when the one that reaches the cluster has died", async () => {
  const { connect, fetch } = await startProcesses(folder, cluster.kubeconfig);
  await connect();
  const [first = 0, ...others] = findPrograms();
  // A watch stays open, so its answer is still under way when the program dies. Its failing body
  // shows that the loss has reached the caller.
  const watch = await fetch(`/api/v1/namespaces/${cluster.namespace}/configmaps?watch=true`);
  process.kill(first, "SIGKILL");
  await expect(watch.text()).rejects.toThrow();
  const isAnswered = async () => (await fetch("/version")).ok;
  // Twenty requests at once would start several programs if each began its own. A failed request
  // counts as false, so polling goes on while the new program starts.
  const areAllAnswered = () =>
    Promise.all(Array.from({ length: 20 }, isAnswered)).then(
      (answers) => answers.every(Boolean),
      () => false,
    );

  await expect.poll(areAllAnswered).toBe(true);
  expect(others).toEqual([]);
  // Exactly one program runs, and it is not the one that was killed.
  expect(findPrograms()).toEqual([expect.not.toBeOneOf([first])]);
});

/** A server that takes connections, and never says a word. */
const startSilentServer = async () => {
  const silent = createServer().listen(0, "127.0.0.1");
  await once(silent, "listening");
  // Connections are kept so that they can be cut at the end; an open one would hold up the closing
  // of the server.
  const connections = new Set<Socket>();
  silent.on("connection", (socket) => connections.add(socket));
  onTestFinished(() => {
    connections.forEach((socket) => void socket.destroy());
    silent.close();
  });
  const kubeconfig = join(folder, "config");
  const { port } = silent.address() as AddressInfo;
  // The address asks for TLS, so the client connects and then waits for a handshake that nobody
  // answers.
  await writeKubeconfig(kubeconfig, { name: "silent", server: `https://127.0.0.1:${port}` });

  return { kubeconfig, connections };
};

it("tells within seconds that a server does not answer", async () => {
  const { kubeconfig } = await startSilentServer();
  const { connect, getState } = await startProcesses(folder, kubeconfig);
  const begin = performance.now();

  await expect(connect()).rejects.toThrow("connection-error");
  // The limit lies well above what is hoped for, yet proves that the attempt gives up by itself.
  expect(performance.now() - begin).toBeLessThan(25_000);
  expect(getState().status).toBe("offline");
});

it("tells within seconds of a new kind, and that a connected server has fallen silent", async () => {
  const { server, login } = readKubeconfig(cluster.kubeconfig);
  const { hostname, port } = new URL(server);
  // Holds both ends of each relayed connection, so that the test can first silence and finally
  // destroy them.
  const sockets = new Set<Socket>();
  const relay = createServer((client) => {
    const target = connect(Number(port), hostname);
    client.pipe(target).pipe(client);

    for (const socket of [client, target]) {
      sockets.add(socket);
      socket.on("error", () => {});
    }
  }).listen(0, hostname);
  await once(relay, "listening");
  onTestFinished(() => {
    sockets.forEach((socket) => void socket.destroy());
    relay.close();
  });
  const path = join(folder, "config");
  // The host is the cluster's own and only the port differs. Certificates name no ports, so the
  // cluster's still holds behind the relay.
  const own = `https://${hostname}:${(relay.address() as AddressInfo).port}`;
  await writeKubeconfig(path, { name: "one", server: own, ca: login.ca }, login);
  const { connect: connectCluster, getState } = await startProcesses(folder, path);
  await connectCluster();

  const group = `${cluster.namespace}.example.com`;
  // What was served before is known by the first look.
  await new Promise((resolve) => setTimeout(resolve, 3_500));
  // The kind comes after the first look at the cluster, so only a later look can find it.
  await serveKinds(cluster, [group, "v1"], "Ship");
  await expect
    .poll(() => getState().knownResources, { timeout: 5_000 })
    .toContain(`/apis/${group}/ships`);

  // New connections are accepted but never read or passed on. Existing ones stay open too, only
  // their bytes go nowhere, so no closed socket gives the silence away.
  relay.removeAllListeners("connection").on("connection", (client) => void client.pause());
  sockets.forEach((socket) => void socket.unpipe());
  await expect.poll(() => getState().status, { timeout: 20_000 }).toBe("offline");
});

it("disconnects at once from a server that does not answer, however many wait for it", async () => {
  const { kubeconfig, connections } = await startSilentServer();
  const { window, connect, getState } = await startProcesses(folder, kubeconfig);
  // The expectations are attached at once, since the attempts are rejected while the test awaits
  // other things, and a rejection without a handler would fail the run.
  const connecting = Promise.all(
    [connect(), connect()].map((attempt) => expect(attempt).rejects.toThrow("abort")),
  );
  // Two attempts wait, but there is one connection, so they share the same work.
  await expect.poll(() => connections.size).toBe(1);
  const begin = performance.now();
  await window.inject(requestClusterDeactivationInjectionToken)(clusterId);

  expect(performance.now() - begin).toBeLessThan(1_000);
  expect(getState().status).toBe("disconnected");
  // Disconnecting has to end the program as well, and not only the attempts that wait for it.
  expect(findPrograms()).toEqual([]);
  await connecting;
});
