/*
 * Finds what features have registered for a cluster: by path and method for requests, by path
 * alone for sockets. Both ask the container for the routes at each call. The route of a request
 * comes back as a function that turns what is thrown into a result, while a socket is upgraded
 * only once its route allows it.
 */
import type { Http2ServerRequest, Http2ServerResponse } from "node:http2";
import type { Duplex } from "node:stream";
import { WebSocketServer } from "ws";
import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { urlPathMatcher } from "#core/utilities/parsers/urls.ts";
import { refuseUpgrade } from "#desktop/main/pages/page-server.ts";
import {
  type ApiResult,
  clusterRouteInjectionToken,
  clusterSocketRouteInjectionToken,
} from "./contracts.ts";
import type { ClusterAddress } from "./find-cluster.ts";

const parse = (path: string) => {
  // The base only makes a bare path parseable; its host is dropped.
  const { pathname, searchParams } = new URL(path, "http://localhost");

  return { pathname, query: { get: (name: string) => searchParams.get(name) ?? undefined } };
};

/** Answers by what features have for clusters. Gives nothing for what none of them has. */
export const findClusterRouteInjectable = make("find-cluster-route", (di) => {
  return ({ clusterId, path }: ClusterAddress, { method }: Http2ServerRequest) => {
    const { pathname, query } = parse(path);

    for (const route of di.injectMany(clusterRouteInjectionToken)) {
      // Makes `/cluster-routes/forwards/:name` of `/cluster-routes/forwards/{name}`, the form
      // given to the matcher.
      const matched = urlPathMatcher(route.path.replaceAll(/\{(\w+)\}/g, ":$1"))(pathname);

      if (matched && route.method.toUpperCase() === method) {
        const params = matched.parameters;

        return async (raw: Http2ServerResponse): Promise<ApiResult> => {
          try {
            // Without `await`, a rejected promise would leave the `try` and pass by the `catch`.
            return await route.handle({ clusterId, params, query, raw });
          } catch (error) {
            return { error: formatUnknownError(error) };
          }
        };
      }
    }

    return undefined;
  };
});

/** Opens the web sockets that features have for clusters. */
export const openClusterSocketInjectable = make("open-cluster-socket", (di) => {
  const webSockets = new WebSocketServer({ noServer: true, perMessageDeflate: false });

  return async (
    { clusterId, path }: ClusterAddress,
    request: Http2ServerRequest,
    socket: Duplex,
    head: Buffer,
  ): Promise<void> => {
    const { pathname, query } = parse(path);
    const route = di
      .injectMany(clusterSocketRouteInjectionToken)
      .find((each) => each.path === pathname);

    // A path without a route gives `undefined` here and is refused as well.
    if (!(await route?.isAllowed({ clusterId, query }))) {
      refuseUpgrade(socket);
      return;
    }

    webSockets.handleUpgrade(request as never, socket, head, (webSocket) =>
      route?.open({ clusterId, query, webSocket }),
    );
  };
});
