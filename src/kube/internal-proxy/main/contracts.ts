import type { WebSocket } from "ws";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** How programs log in that reach clusters by a kubeconfig of ours. */
export const proxyUserInjectionToken = getInjectionToken2<
  () => { readonly username: string; readonly password: string }
>({ id: "proxy-user", cardinality: "one" })();

type Query = {
  /** Nothing when the address does not have it. */
  readonly get: (name: string) => string | undefined;
};

export type ClusterRequest = {
  readonly clusterId: string;
  /** What stands in the path for each placeholder. */
  readonly params: Readonly<Record<string, string>>;
  readonly query: Query;
  /** Closes when who asked has gone, or has got the answer. */
  readonly raw: { readonly once: (event: "close", listener: () => void) => unknown };
};

export type ApiResult =
  { readonly response: unknown } | { readonly error: string; readonly response?: undefined };

/** The response is sent as JSON. An error is told to who asked. */
export const createApiResult = (result: ApiResult): ApiResult => result;

export type ClusterRoute = {
  readonly method: string;
  readonly path: string;
  readonly handle: (request: ClusterRequest) => MaybePromise<ApiResult>;
};

/**
 * A service of our own for a cluster, for windows to ask by `apiBaseInjectionToken`:
 *
 *     export const stopForwardRouteInjectable = getInjectable({
 *       id: "stop-forward-route",
 *       injectionToken: clusterRouteInjectionToken,
 *       instantiate: (di) =>
 *         clusterRoute({ method: "delete", path: `${apiPrefix}/forwards/{name}` })(({ params }) => …),
 *     });
 */
export const clusterRoute =
  ({ method, path }: Pick<ClusterRoute, "method" | "path">) =>
  (handle: ClusterRoute["handle"]): ClusterRoute => ({ method, path, handle });

export const clusterRouteInjectionToken = getInjectionToken2<() => ClusterRoute>({
  id: "cluster-route",
  cardinality: "zero-or-many",
})();

/** A web socket that windows open at the host of a cluster: `wss://<cluster id>.<host><path>?<query>` */
export type ClusterSocketRoute = {
  readonly path: string;
  /** No login comes with it: who opens it must show in the query that he may. */
  readonly isAllowed: (request: {
    readonly clusterId: string;
    readonly query: Query;
  }) => MaybePromise<boolean>;
  readonly open: (request: {
    readonly clusterId: string;
    readonly query: Query;
    readonly webSocket: WebSocket;
  }) => void;
};

export const clusterSocketRouteInjectionToken = getInjectionToken2<() => ClusterSocketRoute>({
  id: "cluster-socket-route",
  cardinality: "zero-or-many",
})();
