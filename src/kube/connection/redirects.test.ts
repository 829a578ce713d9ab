/*
 * Checks which redirects and paths get through to a cluster, using small HTTP servers that write
 * down each request with its login. The statuses show what the caller gets, and the written lines
 * show what really arrived, which is how a refused request is told from one that was sent on. Both
 * tests go through the fetch of the process fixture, so the real proxy lies in between.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { writeKubeconfig } from "#test/cluster/kubeconfigs.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { startProcesses } from "./processes.fixture.ts";

/** Answers each path by sending the caller to another one, and keeps who came with what. */
const startServer = async (redirects: Readonly<Record<string, string>>) => {
  const asked: string[] = [];
  const server = createServer(({ method, url = "", headers }, response) => {
    asked.push(`${method} ${url} ${headers.authorization ?? "without login"}`);
    const location = redirects[url];
    // A 307 asks the caller to repeat the same method and body, so a POST that was followed would
    // show up as a second POST.
    response.writeHead(location ? 307 : 200, { ...(location && { location }) }).end("{}");
  });
  // Port 0 lets the system pick a free one, so several servers can run side by side.
  await once(server.listen(0, "127.0.0.1"), "listening");
  // close() alone only stops new connections; those kept alive would hold the server open.
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });

  return { asked, port: (server.address() as AddressInfo).port };
};

const service = "/api/v1/namespaces/his/services/metrics/proxy";

it("lets the API server send readers on, shows other hosts and ports no login, and follows no program in the cluster", async () => {
  const folder = await createTemporaryFolder();
  const other = await startServer({});
  // "/far" leads to another host name and port, "/beside" to the same host and another port. The
  // last one is a redirect from a program behind a service to a path of the API server itself.
  const { asked, port } = await startServer({
    "/old": "/new",
    "/far": `http://localhost:${other.port}/new`,
    "/beside": `http://127.0.0.1:${other.port}/new`,
    [`${service}/query`]: "/api/v1/nodes/one/proxy/run/kube-system/etcd/etcd?cmd=id",
  });
  const kubeconfig = join(folder, "config");
  const server = `http://127.0.0.1:${port}`;
  await writeKubeconfig(kubeconfig, { name: "one", server }, { token: "secret" });
  const { fetch } = await startProcesses(folder, kubeconfig);
  const refusal = "leads to another address";

  expect((await fetch("/old")).status).toBe(200);
  expect((await fetch("/far")).status).toBe(200);
  expect((await fetch("/beside")).status).toBe(200);
  // The redirect of "/old" was followed for a GET above, so here it is the method alone that makes
  // the difference.
  await expect(fetch("/old", { method: "POST", body: "{}" })).rejects.toThrow(refusal);
  await expect(fetch(`${service}/query`)).rejects.toThrow(refusal);
  await expect(fetch(`${service}/query`, { method: "POST" })).rejects.toThrow(refusal);

  // "/new" appears once, for the GET of "/old". The refused requests each reached their first
  // address, but no line for a second one follows them.
  expect(asked).toEqual([
    "GET /old Bearer secret",
    "GET /new Bearer secret",
    "GET /far Bearer secret",
    "GET /beside Bearer secret",
    "POST /old Bearer secret",
    `GET ${service}/query Bearer secret`,
    `POST ${service}/query Bearer secret`,
  ]);
  // One line for "/far" and one for "/beside": both were followed, but the token stayed behind.
  expect(other.asked).toEqual(["GET /new without login", "GET /new without login"]);
});

it("sends no name that would lead elsewhere, and leaves alone what is asked of a program", async () => {
  const folder = await createTemporaryFolder();
  const { asked, port } = await startServer({});
  const kubeconfig = join(folder, "config");
  await writeKubeconfig(kubeconfig, { name: "one", server: `http://127.0.0.1:${port}` });
  const { fetch } = await startProcesses(folder, kubeconfig);
  // The namespace is itself called "proxy", so a check that looks for that word anywhere in the
  // path would take these for requests to a program.
  const services = "/api/v1/namespaces/proxy/services";

  // Encoding turns "evil:80/proxy/x" into "evil%3A80%2Fproxy%2Fx", and "a%" into "a%25". Names
  // that hold a percent sign already are thus encoded twice.
  for (const name of ["evil:80/proxy/x", "evil:80%2Fproxy%2Fx", "a%", "evil/proxy/x%2Fy"]) {
    const answer = await fetch(`${services}/${encodeURIComponent(name)}`, { method: "DELETE" });
    // The name is compared along with the status, so a failure shows which one it was.
    expect([name, answer.status]).toEqual([name, 400]);
  }

  const allowed = [
    `${services}/metrics:80/proxy/tags%2Flatest%25`,
    "/apis/rbac.authorization.k8s.io/v1/clusterroles/system:node?labelSelector=a%2Fb",
  ];
  await Promise.all(allowed.map((path) => fetch(path)));
  // The requests run at once and may arrive in any order, hence the sorting. The allowed paths are
  // listed in sorted order and have to stay so. As nothing else was written down, the four names
  // above never reached the server.
  expect(asked.toSorted()).toEqual(allowed.map((path) => `GET ${path} without login`));
});
