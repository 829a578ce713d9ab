import { timingSafeEqual } from "node:crypto";
import type { Http2ServerRequest } from "node:http2";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-operations/main/contracts.ts";
import { applicationVersionInjectionToken } from "#core/platform/contracts.ts";
import { type FurtherRequests, refuseUpgrade } from "#desktop/main/pages/page-server.ts";
import { describeFailure } from "#kube/api/kube-status.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { kubeAuthProxyServerInjectionToken } from "#kube/connection/main/contracts.ts";
import { pathOfClusters } from "../contracts.ts";
import { proxyUserInjectionToken } from "./contracts.ts";
import { findCluster } from "./find-cluster.ts";
import { forward } from "./forward.ts";
import { relay } from "./relay.ts";

/** Through its API, any program in a cluster can answer. The browser is to make no page of that. */
const noPage = {
  "content-security-policy": "sandbox; default-src 'none'",
  "x-content-type-options": "nosniff",
};

const longestPermission = "7200";

/** Answers what is asked of clusters. */
export const clusterRouterInjectable = getInjectable({
  id: "cluster-router",
  instantiate: (di): FurtherRequests => {
    const { origin } = di.inject(desktopInjectionToken);
    const version = di.inject(applicationVersionInjectionToken);
    const { username, password } = di.inject(proxyUserInjectionToken);
    const login = Buffer.from(`Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`);

    const forPage = {
      "access-control-allow-origin": origin,
      "access-control-allow-credentials": "true",
    };

    const isFromProgram = ({ headers }: Http2ServerRequest) => {
      const given = Buffer.from(headers.authorization ?? "");

      return (
        headers.origin === undefined &&
        given.length === login.length &&
        timingSafeEqual(given, login)
      );
    };

    const isKnown = (clusterId: string) =>
      Boolean(di.inject(clusterInjectionToken, clusterId).get());

    return {
      path: pathOfClusters,

      answer: (request, response, isFromPage) => {
        const { headers, method, url } = request;
        const address = findCluster(request);

        if (!address && method === "GET" && url === "/version") {
          response.writeHead(200, { "content-type": "application/json" });
          response.end(JSON.stringify({ version }));
          return;
        }

        // The browser asks without a login whether a page may ask.
        if (method === "OPTIONS" && headers.origin === origin) {
          response
            .writeHead(204, {
              ...forPage,
              "access-control-allow-methods": "GET, POST, PUT, PATCH, DELETE",
              "access-control-allow-headers": String(
                headers["access-control-request-headers"] ?? "",
              ),
              "access-control-max-age": longestPermission,
            })
            .end();
          return;
        }

        const own = isFromPage ? { ...noPage, ...forPage } : noPage;

        const refuse = (code: number, message: string) =>
          response
            .writeHead(code, { "content-type": "application/json", ...own })
            .end(describeFailure(code, message));

        if (!isFromPage && !isFromProgram(request)) {
          refuse(401, "Unauthorized");
        } else if (!address?.isForKubeApi || !isKnown(address.clusterId)) {
          refuse(404, "There is nothing at this address");
        } else {
          const { clusterId, path } = address;
          const server = di.inject(kubeAuthProxyServerInjectionToken, clusterId);
          void forward({ server, request, response, path, headers: own });
        }
      },

      connect: (request, socket, head, isFromPage) => {
        const address = findCluster(request);

        if (
          !(isFromPage || isFromProgram(request)) ||
          !address?.isForKubeApi ||
          !isKnown(address.clusterId)
        ) {
          refuseUpgrade(socket);
          return;
        }

        const { clusterId, path } = address;
        const server = di.inject(kubeAuthProxyServerInjectionToken, clusterId);
        void relay({ server, request, socket, head, path });
      },
    };
  },
});

export const serveClustersInjectable = getInjectable({
  id: "serve-clusters",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: () => di.inject(desktopInjectionToken).serveFurther(di.inject(clusterRouterInjectable)),
  }),
});
