/*
 * Decides for the requests that the page server hands over who asks, which cluster is meant and
 * who answers. `answer` keeps a fixed order: version, permission for browsers, login, then the
 * Kubernetes API by `forward` or a feature's route. `connect` decides the same for upgrades, with
 * `relay` or a feature's socket. Its last part hooks the router into the page server before the
 * application loads.
 */
import type { OutgoingHttpHeaders } from "node:http";
import type { Http2ServerResponse } from "node:http2";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  applicationVersionInjectionToken,
  appUserAgentInjectionToken,
} from "#core/platform/contracts.ts";
import { type FurtherRequests, refuseUpgrade } from "#desktop/main/pages/page-server.ts";
import { describeFailure } from "#kube/api/kube-status.ts";
import {
  clusterInjectionToken,
  clustersInjectionToken,
  getClusterIdFromHost,
} from "#kube/clusters/contracts.ts";
import { pathOfClusters } from "../contracts.ts";
import { kubeAuthProxyServerInjectionToken } from "./contracts.ts";
import { type ClusterAddress, findCluster } from "./find-cluster.ts";
import { forward } from "./forward.ts";
import { isFromProgramInjectable } from "./login.ts";
import { relay } from "./relay.ts";
import { findClusterRouteInjectable, openClusterSocketInjectable } from "./routes.ts";

/**
 * Through its API, any program in a cluster can answer. The browser is to make no page of that, and to keep
 * none of it: there are secrets among the answers.
 */
const noPage = {
  "cache-control": "no-store",
  "content-security-policy": "sandbox; default-src 'none'",
  "x-content-type-options": "nosniff",
};

/**
 * In seconds, so a browser may keep the permission for two hours before it asks again.
 */
const longestPermission = "7200";

const answerJson = (
  response: Http2ServerResponse,
  status: number,
  text: string,
  headers: OutgoingHttpHeaders = {},
) => response.writeHead(status, { "content-type": "application/json", ...headers }).end(text);

/** Answers what is asked of clusters. */
export const clusterRouterInjectable = make("cluster-router", (di): FurtherRequests => {
  const { origin } = di.inject(desktopInjectionToken);
  const version = di.inject(applicationVersionInjectionToken);
  const userAgent = di.inject(appUserAgentInjectionToken);
  const clusters = di.inject(clustersInjectionToken);
  const isFromProgram = di.inject(isFromProgramInjectable);
  const findRoute = di.inject(findClusterRouteInjectable);
  const openSocket = di.inject(openClusterSocketInjectable);

  // With credentials allowed, browsers don't accept `*` as the origin, so it is named in full.
  const forPage = {
    "access-control-allow-origin": origin,
    "access-control-allow-credentials": "true",
  };

  // Looks the cluster up at every call, so one that has left the catalog is unknown from the next
  // request on.
  const isKnown = (address: ClusterAddress | undefined): address is ClusterAddress =>
    Boolean(address && di.inject(clusterInjectionToken, address.clusterId).get());

  const getServer = ({ clusterId }: ClusterAddress) =>
    di.inject(kubeAuthProxyServerInjectionToken, clusterId);

  return {
    path: pathOfClusters,

    // Reads the list at every call: `0b9c.ostrel.localhost` is known for as long as `0b9c` is in
    // it.
    isKnownHost: (name) => {
      const clusterId = getClusterIdFromHost(name);

      return clusters.get().some(([id]) => id === clusterId);
    },

    answer: async (request, response, isFromPage) => {
      const address = findCluster(request);

      if (!address && request.method === "GET" && request.url === "/version") {
        answerJson(response, 200, JSON.stringify({ version }));
        return;
      }

      // The browser asks without a login whether a page may ask.
      if (request.method === "OPTIONS" && request.headers.origin === origin) {
        // Gives back just the names that the browser has listed. With credentials, `*` would stand
        // for a header of that name and not for any header.
        const wanted = String(request.headers["access-control-request-headers"] ?? "");
        response
          .writeHead(204, {
            ...forPage,
            "access-control-allow-methods": "GET, POST, PUT, PATCH, DELETE",
            "access-control-allow-headers": wanted,
            "access-control-max-age": longestPermission,
          })
          .end();
        return;
      }

      // `forward` lets these win over the cluster's own, so a `cache-control` from there gives way
      // to `no-store`.
      const headers = isFromPage ? { ...noPage, ...forPage } : noPage;

      // A program needs the login of the very cluster it asks for. This comes before the look into
      // the catalog, so without a login an unknown id gives the same 401 as a known one.
      if (!isFromPage && !(address && isFromProgram(request, address.clusterId))) {
        answerJson(response, 401, describeFailure(401, "Unauthorized"), headers);
        return;
      }

      if (address?.isForKubeApi && !isKnown(address)) {
        // A 404 would say that the object is gone, though only a kubeconfig may be being written anew.
        const message = "The cluster is no longer there";
        answerJson(response, 502, describeFailure(502, message), headers);
        return;
      }

      if (address?.isForKubeApi) {
        const { path } = address;
        // `forward` holds only `ostrel` to the short pause within an answer; a program such as
        // kubectl may wait for longer.
        const asker = isFromPage ? "ostrel" : "program";
        await forward({
          server: getServer(address),
          asker,
          request,
          response,
          path,
          userAgent,
          headers,
        });
        return;
      }

      // What gets here isn't for the Kubernetes API. No address, an unknown cluster and a missing
      // route all end in the same 404.
      const route = isKnown(address) && findRoute(address, request);

      if (!route) {
        const message = "There is nothing at this address";
        answerJson(response, 404, describeFailure(404, message), headers);
        return;
      }

      const result = await route(response);
      // A route tells of failure by its result, so `{ error: "No such pod" }` becomes a 500 with
      // that message. Without a response the body is `null`, as `JSON.stringify` makes no text of
      // `undefined`.
      const [status, body] =
        "error" in result ? [500, { message: result.error }] : [200, result.response];
      answerJson(response, status, JSON.stringify(body ?? null), headers);
    },

    connect: async (request, socket, head, isFromPage) => {
      const address = findCluster(request);

      if (!isKnown(address)) {
        refuseUpgrade(socket);
      } else if (!address.isForKubeApi && request.headers.origin === origin) {
        // Sockets of features are for our own pages, by their origin. The login isn't looked at
        // here; the route's `isAllowed` decides about the rest.
        await openSocket(address, request, socket, head);
      } else if (
        address.isForKubeApi &&
        (isFromPage || isFromProgram(request, address.clusterId))
      ) {
        const { path } = address;
        const asker = isFromPage ? "ostrel" : "program";
        await relay({ server: getServer(address), asker, request, socket, head, path, userAgent });
      } else {
        refuseUpgrade(socket);
      }
    },
  };
});

export const serveClustersInjectable = getInjectable({
  id: "serve-clusters",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    // The router is injected as this runs, not as the step itself is made.
    run: () => {
      di.inject(logInfoInjectionToken)("🔌 Starting OstrelProxy");
      di.inject(desktopInjectionToken).serveFurther(di.inject(clusterRouterInjectable));
    },
  }),
});
