/*
 * Sends requests through the started processes to a local HTTP server that cuts connections, asks
 * for patience or falls silent, and checks what the caller is told in the end. Each test gets its
 * own server and a kubeconfig that points there. In the large table the server holds one object in
 * memory, so a GET after a lost answer shows whether the change has arrived.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { json } from "node:stream/consumers";
import { expect, it, onTestFinished } from "vitest";
import { writeKubeconfig } from "#test/cluster/kubeconfigs.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { startProcesses } from "./processes.fixture.ts";

const startServer = async (
  answer: (request: IncomingMessage, response: ServerResponse) => unknown,
) => {
  const server = createServer(answer);
  // Idle connections stay open for a minute, so that the server does not close a kept one in the
  // middle of a test.
  server.keepAliveTimeout = 60_000;
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => {
    server.close();
    // Closing the server only stops new connections; those that still wait for an answer have to
    // be cut as well.
    server.closeAllConnections();
  });
  const folder = await createTemporaryFolder();
  const kubeconfig = join(folder, "config");
  const { port } = server.address() as AddressInfo;
  await writeKubeconfig(kubeconfig, { name: "one", server: `http://127.0.0.1:${port}` });

  return startProcesses(folder, kubeconfig);
};

const path = "/apis/apps/v1/namespaces/shop/deployments/web";

const version = { path: "/metadata/resourceVersion", value: "1" };
const metadata = { resourceVersion: "1" };
const spec = { replicas: 3 };
/**
 * Kubernetes takes 1000m and 1 as the same amount of cpu. The server below stores "1", so the sent
 * and the stored text differ although the change was made.
 */
const inOtherWords = { cpu: "1000m" };
const nothing = [502, "nothing has changed"];
const unknown = [502, "may have been done"];

it.each([
  { method: "PATCH", body: { metadata, spec }, arrives: true, expected: [200, 3] },
  { method: "PATCH", body: { metadata, spec }, arrives: true, begin: "{", expected: [200, 3] },
  { method: "PATCH", body: { metadata, spec }, arrives: false, expected: nothing },
  { method: "PATCH", body: { spec }, arrives: false, expected: unknown },
  { method: "PATCH", body: { metadata, spec: inOtherWords }, arrives: true, expected: unknown },
  {
    method: "PATCH",
    body: [
      { op: "test", ...version },
      { op: "replace", path: "/spec/replicas", value: 3 },
    ],
    arrives: true,
    expected: [200, 3],
  },
  {
    method: "PATCH",
    body: [
      { op: "replace", ...version },
      { op: "replace", path: "/spec/replicas", value: 3 },
    ],
    arrives: false,
    expected: nothing,
  },
  { method: "PUT", body: { metadata, spec: inOtherWords }, arrives: true, expected: unknown },
  { method: "DELETE", body: {}, arrives: true, expected: [200, undefined] },
  { method: "DELETE", body: {}, arrives: false, expected: unknown },
  { method: "DELETE", body: { preconditions: { uid: "a" } }, arrives: false, expected: nothing },
  { method: "DELETE", body: {}, arrives: true, begin: "{", expected: [200, undefined] },
  { method: "POST", body: {}, arrives: true, expected: unknown },
])(
  "tells whether a $method has been done whose answer got lost: $expected",
  async ({ method, body, arrives, begin, expected }) => {
    // It becomes undefined once deleted, and a GET then answers 404.
    let object: object | undefined = { metadata: { uid: "a", ...metadata }, spec: { replicas: 1 } };
    const { fetch } = await startServer(async (request, response) => {
      if (request.method === "GET") {
        response.writeHead(object ? 200 : 404).end(JSON.stringify(object ?? {}));
        return;
      }

      // The whole request is read before anything changes, so that only the answer gets lost and
      // never a part of the question.
      await json(request);

      if (arrives) {
        object =
          request.method === "DELETE"
            ? undefined
            : { metadata: { uid: "a", resourceVersion: "2" }, spec: { replicas: 3, cpu: "1" } };
      }

      // The caller then already holds status 200 and the first byte of a body that never ends.
      // Waiting for the write makes sure that this byte leaves before the cut.
      if (begin) {
        await new Promise((resolve) => response.write(begin, resolve));
      }

      request.socket.destroy();
    });
    const answer = await fetch(path, { method, body: JSON.stringify(body) });
    const { message, spec } = await answer.json();

    // A failure carries a message and a success the replicas, so one pair covers both. A deleted
    // object has neither, hence undefined.
    expect([answer.status, message ?? spec?.replicas]).toEqual([
      expected[0],
      typeof expected[1] === "string" ? expect.stringContaining(expected[1]) : expected[1],
    ]);
  },
);

it("asks a busy cluster again when that says so", async () => {
  // Each request takes the next code, and one too many would get 500. The empty list at the end
  // proves that three were sent.
  const codes = [429, 503, 200];
  const { fetch } = await startServer((_, response) => {
    response.writeHead(codes.shift() ?? 500, { "retry-after": "1" }).end("{}");
  });

  expect((await fetch(path)).status).toBe(200);
  expect(codes).toEqual([]);
});

it("asks on a new connection when a kept one leads nowhere any more", async () => {
  // A connection gets one answer and then silence, so the second request can succeed only on
  // another connection.
  const dead = new Set<unknown>();
  const { fetch } = await startServer(({ socket }, response) => {
    if (!dead.has(socket)) {
      dead.add(socket);
      response.end("{}");
    }
  });
  // Reading the body to its end frees the connection, so that the next request may use it again.
  await (await fetch(path)).text();
  const begin = performance.now();

  expect((await fetch(path)).status).toBe(200);
  expect(performance.now() - begin).toBeLessThan(10_000);
});
