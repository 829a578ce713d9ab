/*
 * Tests the router end to end: requests go over TLS to a page server, through the router made from
 * `login`, `router` and `routes`, to an HTTPS server that stands for the cluster and echoes what
 * it got. Before each test both servers are started anew, the container gets its substitutes, and
 * the shared variables for origin, port, certificate and headers are filled; the tests then
 * combine these. Cleaning up goes through `onTestFinished`, so no test leans on the servers of
 * another.
 */
import { once } from "node:events";
import { connect } from "node:http2";
import { Agent, createServer, request as openRequest, type RequestOptions } from "node:https";
import { type AddressInfo, Socket } from "node:net";
import type { Duplex } from "node:stream";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { computed } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { WebSocket } from "ws";
import { createContainer } from "#core/container/container.ts";
import { registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  applicationVersionInjectionToken,
  appUserAgentInjectionToken,
} from "#core/platform/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { hostsForStreams } from "#desktop/connection/addresses.ts";
import { createSessionCookie, startPageServer } from "#desktop/main/pages/page-server.ts";
import {
  createServerKey,
  makeCertificate,
  makeCertificates,
} from "#desktop/main/pages/server-key.ts";
import { clusterInjectionToken, clustersInjectionToken } from "#kube/clusters/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  clusterRoute,
  clusterRouteInjectionToken,
  clusterSocketRouteInjectionToken,
  createApiResult,
  kubeAuthProxyServerInjectionToken,
  proxyUserInjectionToken,
} from "./contracts.ts";
import * as login from "./login.ts";
import * as router from "./router.ts";
import * as routes from "./routes.ts";

const id = "0b9c";
/**
 * What follows `/kube-api` is what the cluster sees behind its prefix: `/secret/api/v1/pods`.
 */
const pods = `/clusters/${id}/kube-api/api/v1/pods`;

/**
 * Filled by `beforeEach`, so they are still undefined while the file loads. That is why the tables
 * of cases below hold functions instead of the values.
 */
let origin: string;
let port: number;
let ca: string;
let fromPage: Record<string, string>;
let fromProgram: Record<string, string>;
let fromProgramOfOther: Record<string, string>;

/**
 * Far more than the buffers between cluster and reader hold, so that an unread answer stays paused
 * halfway.
 */
const largeLog = 20_000_000;

/** Stands for the program that reaches the cluster, and answers with what has arrived there. */
const startCluster = async () => {
  const certificate = await makeCertificate(createServerKey(), "cluster");
  const server = createServer(certificate, (request, response) => {
    // The answer has no end, like a real watch. `ended` resolves only as the socket closes, which
    // shows that the asker's leaving has reached the cluster.
    if (request.url?.includes("watch=true")) {
      response.write("first event\n");
      request.socket.once("close", () => ended.resolve());
    } else if (request.url?.endsWith("/endpoints")) {
      // Begins and then falls silent without an end, to run into the pause that `forward` allows.
      response.write("The beginning");
    } else if (request.url?.endsWith("/log")) {
      response.end("a".repeat(largeLog));
    } else {
      const { url, method, headers } = request;
      // `selectAnswered` lets the first of these through and drops the other two, so `noPage` has
      // to keep the HTML from becoming a page.
      response.setHeader("content-type", "text/html");
      response.setHeader("set-cookie", ["lock=out; path=/"]);
      response.setHeader("clear-site-data", '"*"');
      response.end(JSON.stringify({ url, method, headers }));
    }
  });
  // The callback above uses it before this line, which works because no request comes before the
  // server listens.
  const ended = Promise.withResolvers<void>();
  server.on("upgrade", (request, socket) => {
    socket.write(
      `HTTP/1.1 101 Switching Protocols\r\nUpgrade: echo\r\nConnection: Upgrade\r\n\r\n`,
    );
    // The first chunk tells which headers have arrived; whatever follows is an echo.
    socket.write(JSON.stringify(request.headers));
    socket.pipe(socket);
  });
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void server.close());
  // `forward` sends by this agent, while `relay` only takes the `ca` from its options, so the
  // certificate has to be there.
  const agent = new Agent({ ca: certificate.cert, keepAlive: true });
  onTestFinished(() => agent.destroy());

  return {
    target: { port: (server.address() as AddressInfo).port, prefix: "/secret", agent },
    watchEnded: ended.promise,
  };
};

let cluster: Awaited<ReturnType<typeof startCluster>>;

beforeEach(async () => {
  cluster = await startCluster();
  const certificates = await makeCertificates(createServerKey());
  // The same cookie goes to the page server and, further down, into `fromPage`.
  const cookie = createSessionCookie();
  const server = await startPageServer({
    certificates,
    cookie,
    folder: "static",
    contentSecurityPolicy: "",
    requests: {},
    upgrades: {},
  });
  onTestFinished(server.close);
  ({ origin } = server);
  port = Number(new URL(origin).port);
  ca = certificates.own.cert;

  const di = createContainer("main");
  di.permitSideEffects();
  registerInjectablesFromModules(di, [login, router, routes]);
  substitute(di, desktopInjectionToken, { ...server, certificate: ca } as never);
  substitute(di, applicationVersionInjectionToken, "1.2.3");
  substitute(di, appUserAgentInjectionToken, "Ostrel/1.2.3");
  const known = { kubeConfigPath: "config", contextName: "one" };
  // `isKnownHost` searches this list, while `isKnown` asks for the single cluster registered next,
  // so both have to agree on `id`.
  substitute(
    di,
    clustersInjectionToken,
    computed(() => [[id, known] as const]),
  );
  di.register(
    getInjectable({
      id: "cluster",
      injectionToken: clusterInjectionToken,
      lifecycle: { id: "transient" },
      // Any id but `0b9c` gives `undefined`, as for a cluster that has left the catalog.
      instantiate: (_di, clusterId: string) =>
        computed(() => (clusterId === id ? known : undefined)),
    }),
    getInjectable({
      id: "route",
      injectionToken: clusterRouteInjectionToken,
      // Answers with what it was given, so that a test sees the id, the parameter and the query as
      // they arrive. The result with `error` has to come out as a 500.
      instantiate: () =>
        clusterRoute({ method: "post", path: "/cluster-routes/forwards/{name}" })(
          ({ clusterId, params, query }) =>
            params.name === "broken"
              ? createApiResult({ error: "No such pod" })
              : createApiResult({ response: [clusterId, params.name, query.get("port")] }),
        ),
    }),
  );
  substitute(di, clusterSocketRouteInjectionToken, {
    path: "/api",
    // Looks at the token alone; the router has compared the origin before it gets here.
    isAllowed: ({ query }) => query.get("token") === "once",
    open: ({ clusterId, webSocket }) => webSocket.send(clusterId),
  });
  substitute(di, kubeAuthProxyServerInjectionToken, {
    // The target is the same whatever the id, so a mix-up of clusters shows in the status and not
    // in where a request lands.
    getApiTarget: async () => result.ok(cluster.target),
    takeSignOfLife: () => {},
  } as never);
  // Has to come after the substitutions, as the router injects most of what it needs once, when it
  // is made.
  server.serveFurther(di.inject(router.clusterRouterInjectable));

  const logIn = (clusterId: string) => {
    // The secret is random, so the login has to come from the same injected function that the
    // check uses.
    const { username, password } = di.inject(proxyUserInjectionToken)(clusterId);

    return {
      authorization: `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`,
    };
  };
  fromProgram = logIn(id);
  // `7d41` isn't in the catalog, yet a password can be derived for any id. It differs from that of
  // `0b9c`, because the id goes into the HMAC.
  fromProgramOfOther = logIn("7d41");
  fromPage = {
    host: new URL(origin).host,
    cookie: `${cookie.name}=${cookie.value}`,
    "sec-fetch-dest": "empty",
    "sec-fetch-site": "same-origin",
  };
});

const ask = async (path: string, options: RequestOptions = {}) => {
  // `agent: false` gives each request a connection of its own, so that none is reused under
  // another `servername`.
  const request = openRequest({
    host: "127.0.0.1",
    port,
    path,
    ca,
    agent: false,
    ...options,
  }).end();
  // `once` rejects on an `error` event, so a failed handshake reaches the test as an exception.
  const [response] = await once(request, "response");

  return { status: response.statusCode, headers: response.headers, body: await text(response) };
};

it("hands the requests of pages and programs on, without what they show us", async () => {
  for (const [headers, userAgent, expected] of [
    [fromPage, "Mozilla/5.0 (X11; Linux x86_64)", "Ostrel/1.2.3"],
    [fromProgram, "kubectl/v1.31.9", "kubectl/v1.31.9"],
  ] as const) {
    // The page's name begins with `Mozilla` and is replaced by ours; that of kubectl stays as it
    // is.
    const { status, body } = await ask(`${pods}?limit=1`, {
      headers: { ...headers, accept: "application/json", "user-agent": userAgent },
    });
    const seen = JSON.parse(body);

    expect([status, seen.url]).toEqual([200, "/secret/api/v1/pods?limit=1"]);
    expect(seen.headers).toMatchObject({ accept: "application/json", "user-agent": expected });
    expect(Object.keys(seen.headers)).not.toContain("cookie");
    expect(Object.keys(seen.headers)).not.toContain("authorization");
  }
});

it("lets what a cluster answers neither become a page nor act on ours", async () => {
  const { headers } = await ask(pods, { headers: fromPage });

  expect(headers).not.toHaveProperty("set-cookie");
  expect(headers).not.toHaveProperty("clear-site-data");
  expect(headers).toMatchObject({
    "content-security-policy": "sandbox; default-src 'none'",
    "x-content-type-options": "nosniff",
  });
});

it("finds the cluster by the server name where the path says nothing", async () => {
  const options = { headers: fromProgram, servername: `${id}.ostrel.localhost` };

  expect(JSON.parse((await ask("/healthz", options)).body).url).toBe("/secret/healthz");
});

it("makes no certificate for a host that somebody has thought up", async () => {
  // `isKnownHost` is false for this name, so the certificate shown doesn't cover it, and the
  // client gives up before it sends the request.
  const options = { headers: fromProgram, servername: "thought-up.ostrel.localhost" };

  await expect(ask("/healthz", options)).rejects.toThrow("does not match certificate");
});

it.each([
  ["another program", () => ({})],
  ["a wrong password", () => ({ authorization: "Basic b3N0cmVsOjEyMw==" })],
  ["a program that has the kubeconfig of another cluster", () => fromProgramOfOther],
  ["a page that is shown", () => ({ ...fromPage, "sec-fetch-dest": "document" })],
  ["an image in a page", () => ({ ...fromPage, "sec-fetch-dest": "image" })],
  ["a frame", () => ({ ...fromPage, "sec-fetch-site": "cross-site", origin: "null" })],
  [
    "a page of another server on this computer",
    () => ({ ...fromPage, "sec-fetch-site": "same-site", origin: "https://ostrel.localhost:1" }),
  ],
  ["a page that has the password", () => ({ ...fromProgram, origin: "https://example.com" })],
])("refuses %s, whatever the address", async (_who, getHeaders) => {
  // By the page's host, by the cluster's and by the bare IP, for a known cluster, an unknown one
  // and none at all. The login is checked before the cluster, so the unknown id gives 401 as well,
  // and not 502.
  const addresses = [
    [fromPage.host, pods],
    [fromPage.host, "/clusters/unknown/kube-api/api"],
    [`${id}.ostrel.localhost:${port}`, "/kube-api/api"],
    [`127.0.0.1:${port}`, pods],
    [`127.0.0.1:${port}`, "/anything"],
  ] as const;
  // `host` comes last in the object to replace the one that `fromPage` brings.
  const answers = await Promise.all(
    addresses.map(([host, path]) => ask(path, { headers: { ...getHeaders(), host } })),
  );

  expect(answers.map(({ status }) => status)).toEqual(addresses.map(() => 401));
});

it("lets pages ask other hosts for what stays open, and ends it as they leave", async () => {
  // This host isn't that of the page's origin, so a browser shows the page the answer only if the
  // `access-control` headers permit it.
  const host = `${hostsForStreams[0]}.${fromPage.host}`;
  const headers = { ...fromPage, host, origin, "sec-fetch-site": "same-site" };
  // Sent without a cookie, as browsers do it, so the router has to answer before it looks at any
  // login.
  const permission = await ask(pods, { method: "OPTIONS", headers: { host, origin } });
  const request = openRequest({ host: "127.0.0.1", port, ca, path: `${pods}?watch=true`, headers });
  const [response] = await once(request.end(), "response");
  // Would hang if the answer were held back until its end, as this one has none.
  const [event] = await once(response, "data");

  expect(permission.headers["access-control-allow-origin"]).toBe(origin);
  expect(response.headers["access-control-allow-origin"]).toBe(origin);
  expect(String(event)).toBe("first event\n");
  // Closes the response in `forward`, which aborts the request to the cluster, so that `ended`
  // resolves. Were this chain broken, the test would run into its time limit.
  request.destroy();
  await cluster.watchEnded;
});

it("tells windows that an answer has broken off once nothing comes, but not who takes his time to read it", async () => {
  // Sockets wait a hundredth of their time: 180,000 ms of silence become 1,800 ms, and a pause of
  // 20,000 ms becomes 200 ms. The `setTimeout` imported above is another function and keeps real
  // time.
  const { setTimeout: setTimeoutOfSocket } = Socket.prototype;
  vi.spyOn(Socket.prototype, "setTimeout").mockImplementation(function (this: Socket, time, ...on) {
    return setTimeoutOfSocket.call(this, time / 100, ...on);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // HTTP/2 names the host in `:authority`, so it is taken out of the other headers.
  const { host, ...headers } = fromPage;
  const { hostname: servername } = new URL(origin);
  const browser = connect(`https://127.0.0.1:${port}`, { ca, servername });
  onTestFinished(() => browser.destroy());
  const get = (path: string) =>
    browser.request({
      ":authority": host,
      ":path": `/clusters/${id}/kube-api/api/v1/${path}`,
      ...headers,
    });

  // After the first bytes nothing comes for 200 ms, and `forward` destroys the response with an
  // error, which the client sees as a reset stream. A plain end would have given `The beginning`
  // as if that were all.
  await expect(text(get("endpoints"))).rejects.toThrow("INTERNAL_ERROR");

  const log = get("pods/web/log");
  await once(log, "response");
  // Longer than the 200 ms allowed, while nobody reads. The answer is paused then, so `isHeldUp`
  // gives true and the timeout has no effect. All 20,000,000 characters still have to arrive.
  await setTimeout(500);
  expect(await text(log)).toHaveLength(largeLog);
});

it("connects who upgrades with the cluster", async () => {
  const headers = { ...fromProgram, connection: "Upgrade", upgrade: "echo" };
  const request = openRequest({ host: "127.0.0.1", port, ca, path: pods, headers }).end();
  const [, socket] = (await once(request, "upgrade")) as [unknown, Duplex];
  // Waits for the headers that the cluster saw before it sends `hello`; otherwise the echo could
  // arrive in one chunk with them.
  const [seen] = await once(socket, "data");
  socket.write("hello");
  const [answer] = await once(socket, "data");
  socket.destroy();

  // `describeRequest` writes these three itself. The login isn't among them, so it hasn't gone
  // along.
  expect(Object.keys(JSON.parse(String(seen)))).toEqual(["host", "connection", "upgrade"]);
  expect(String(answer)).toBe("hello");
});

it("doesn't say of a cluster that has left the catalog that its objects are gone", async () => {
  const answer = await ask("/clusters/gone/kube-api/api/v1/pods/web", { headers: fromPage });

  expect(answer.status).toBe(502);
  expect(JSON.parse(answer.body).message).toBe("The cluster is no longer there");
});

it("answers by what features have for a cluster", async () => {
  const options = { method: "POST", headers: fromPage };
  const routeOf = (name: string) => `/clusters/${id}/cluster-routes/forwards/${name}?port=80`;

  // The port was put into the query as 80 and comes back as text.
  expect(JSON.parse((await ask(routeOf("web"), options)).body)).toEqual([id, "web", "80"]);
  expect(await ask(routeOf("broken"), options)).toMatchObject({
    status: 500,
    body: '{"message":"No such pod"}',
  });
  expect((await ask(`/clusters/${id}/cluster-routes/nothing`, options)).status).toBe(404);
});

it.each([
  ["a page that shows its token", "?token=once", () => origin, id],
  ["a page without one", "", () => origin, "refused"],
  ["another page that has one", "?token=once", () => "https://example.com", "refused"],
])("opens sockets of features to %s", async (_who, query, getOrigin, expected) => {
  const address = `wss://127.0.0.1:${port}/api${query}`;
  // The path names no cluster, so the id has to come from this host.
  const host = `${id}.ostrel.localhost:${port}`;
  const socket = new WebSocket(address, { ca, origin: getOrigin(), headers: { host } });
  // Whichever comes first decides. A message arrives as a list of the data and whether it is
  // binary, so `String` makes `0b9c,false` of it, hence the split below. A refusal is a plain HTTP
  // answer to the upgrade.
  const answer = await Promise.race([
    once(socket, "message").then(String),
    once(socket, "unexpected-response").then(() => "refused"),
  ]);
  socket.terminate();

  expect(answer.split(",")[0]).toBe(expected);
});

it("tells everybody its version", async () => {
  // Asked without any login: the router answers this before it checks one, as long as the address
  // names no cluster.
  expect(await ask("/version")).toMatchObject({ status: 200, body: '{"version":"1.2.3"}' });
});
