/*
 * Starts an HTTP server on the loopback address and sends each request to a handler by the
 * beginning of its path, or to the front end if none fits. API requests are noted, matched against
 * a table of routes and answered as JSON, with errors turned into statuses. The server listens
 * before the rest is built, because the identity server and the environment need its address.
 * Routes, handlers and state are read anew for each request, so a test can change them while the
 * platform runs.
 */
import { once } from "node:events";
import { createReadStream } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { json } from "node:stream/consumers";
import { ApiError, createRecords, createRoutes, type Routes } from "./api.ts";
import { createFrontEnd } from "./front-end.ts";
import { createIdentityServer, pathOfRealm } from "./identity-server.ts";
import { createPeople } from "./people.ts";
import { createRelay } from "./relay.ts";

/**
 * What it returns is awaited, so a handler may be synchronous or not. It has to answer the
 * response itself.
 */
type Handler = (request: IncomingMessage, response: ServerResponse, url: URL) => unknown;

/**
 * Answered without a signed-in user, and looked up before the other routes.
 */
const publicRoutes: Routes = {
  "GET /status": () => ({ status: "ok" }),
  "GET /demo-cluster/config": () => "",
  "GET /ostrel-desktop-kube/dravkube-versions.json": () => [],
};

/**
 * Compares part by part, and the first route that fits wins. A route "GET /teams/:id" fits the
 * path "/teams/7/": the last slash is dropped, both sides have three parts, the first of them
 * empty, and the parameters become { id: "7" }.
 */
const findRoute = (routes: Routes, method: string, path: string) => {
  const parts = path.replace(/\/$/, "").split("/");

  for (const [route, answer] of Object.entries(routes)) {
    const [routeMethod, pattern = ""] = route.split(" ");
    const names = pattern.split("/");

    if (
      routeMethod === method &&
      names.length === parts.length &&
      names.every((name, index) => name.startsWith(":") || name === parts[index])
    ) {
      // Decoded only after the path was split, so an encoded slash stays within its part: "..%2Fx"
      // arrives as "../x".
      const parameters = names.flatMap((name, index) =>
        name.startsWith(":") ? [[name.slice(1), decodeURIComponent(parts[index] ?? "")]] : [],
      );

      return { answer, parameters: Object.fromEntries(parameters) };
    }
  }

  return undefined;
};

const send = (response: ServerResponse, status: number, content: unknown) => {
  if (Buffer.isBuffer(content)) {
    response.writeHead(status, { "content-type": "image/png" }).end(content);
  } else {
    // A route that returns undefined is answered with 204 and no body, whatever status was passed.
    response
      .writeHead(content === undefined ? 204 : status, { "content-type": "application/json" })
      .end(content === undefined ? undefined : JSON.stringify(content));
  }
};

/**
 * Stands in for the maker's platform, in this process: an identity server, the API with a few people, teams and
 * spaces, a relay, and a front end for links. It isn't the platform, and keeps everything in memory.
 */
export const startPlatform = async ({ port = 0 }: { readonly port?: number } = {}) => {
  const server = createServer();
  await once(server.listen(port, "127.0.0.1"), "listening");
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const people = createPeople();
  const records = createRecords(people);
  const answerFrontEnd = createFrontEnd(records);
  const relay = createRelay();
  // The relay has to listen before its address can be given out.
  await relay.listen();
  const routes = createRoutes(records, relay);
  const identity = createIdentityServer(address, people);
  const state = {
    /** What all requests to the API are answered with, if they are to fail. */
    apiFailure: undefined as number | undefined,
  };
  const requests: string[] = [];

  const answerApi: Handler = async (request, response, url) => {
    const { method = "GET" } = request;
    const path = url.pathname.slice("/api".length);
    // Noted before anything can fail, so refused requests are listed too, without the "/api"
    // prefix: "GET /status".
    requests.push(`${method} ${path}${url.search}`);

    try {
      // Thrown inside the try, so it is answered like other errors. It comes before the lookup and
      // hits public routes as well.
      if (state.apiFailure) {
        throw new ApiError(state.apiFailure, "The platform is out of order");
      }

      const open = findRoute(publicRoutes, method, path);
      const user = identity.authenticate(request);
      const route = open ?? findRoute(routes, method, path);

      // Stands before the check for a missing route, so without a user an unknown path gives 401
      // and not 404.
      if (!open && !user) {
        throw new ApiError(401, "Failed to verify authorization token");
      }

      if (!route) {
        throw new ApiError(404, `The stand-in has no ${method} ${path}`);
      }

      const hasBody = request.headers["content-type"]?.includes("json");
      // On a public route the user may be undefined. A body that isn't valid JSON reaches the
      // route as undefined instead of failing the request.
      const answered = await route.answer({
        user: user as never,
        parameters: route.parameters,
        query: url.searchParams,
        body: hasBody ? await json(request).catch(() => undefined) : undefined,
      });
      send(response, 200, answered);
    } catch (error) {
      // An ApiError carries its own status. Whatever else a route throws becomes a 500 with its
      // message.
      const status = error instanceof ApiError ? error.status : 500;
      send(response, status, { message: (error as Error).message });
    }
  };

  /** By the first part of their paths. */
  const handlers: Record<string, Handler> = {
    [pathOfRealm]: identity.handle,
    "/api/quarn-agent": (_request, response) =>
      createReadStream(join(import.meta.dirname, "quarn-agent.yml")).pipe(response),
    "/api": answerApi,
    // Logs that users share.
    "/v1/api": (_request, response) => send(response, 200, { url: `${address}/logs` }),
    // In the place of the script of the support's vendor.
    "/ekr": (_request, response) =>
      createReadStream(join(import.meta.dirname, "support-chat.js")).pipe(
        response.writeHead(200, { "content-type": "text/javascript" }),
      ),
  };

  server.on("request", async (request: IncomingMessage, response: ServerResponse) => {
    const url = new URL(request.url ?? "/", address);
    // The first fitting entry wins, so "/api/quarn-agent" must stand before "/api", which would
    // take its requests. The added slash keeps "/apis/x" from counting as "/api". Handlers added
    // later come last, and one below "/api/" would not be reached.
    const [, handle] =
      Object.entries(handlers).find(([path]) => url.pathname.startsWith(`${path}/`)) ?? [];

    if (handle) {
      await handle(request, response, url);
    } else {
      response
        .writeHead(200, { "content-type": "text/html; charset=utf-8" })
        .end(answerFrontEnd(url));
    }
  });

  return {
    address,
    people,
    records,
    relay,
    /** Add the API's further routes here. */
    routes,
    /** Add what answers under another path here. For web sockets, listen to the server's "upgrade". */
    handlers,
    server,
    identity: identity.state,
    authenticate: identity.authenticate,
    state,
    /** What the API was asked. */
    requests,

    /** Leads the application to this platform. */
    environment: {
      OSTREL_PLATFORM_API: `${address}/api`,
      OSTREL_PLATFORM_IDENTITY: address,
      OSTREL_PLATFORM_FRONTEND: address,
      OSTREL_PLATFORM_AI_GATEWAY: address,
      OSTREL_LOG_SHARING: address,
      OSTREL_SUPPORT_CHAT_HOST: address,
      OSTREL_STAGING_LOG_SHARING: address,
      OSTREL_STAGING_PLATFORM_API: `${address}/api`,
      OSTREL_STAGING_PLATFORM_FRONTEND: address,
    },

    // Both servers have to close. Open connections are ended first, since the close event waits
    // for them.
    stop: async () => {
      await relay.cut();
      server.closeAllConnections();
      server.close();
      await once(server, "close");
    },
  };
};
