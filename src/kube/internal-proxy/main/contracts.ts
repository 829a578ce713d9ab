import type { Agent } from "node:https";
import type { WebSocket } from "ws";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { Certificate } from "#desktop/main/pages/server-key.ts";

/** How programs log in that reach a cluster by a kubeconfig of ours. It opens no other cluster. */
export const proxyUserInjectionToken =
  getServiceInjectionToken<
    (clusterId: string) => { readonly username: string; readonly password: string }
  >("proxy-user");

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

/** Where requests for a cluster go. What answers there adds the user's credentials. */
export type ApiTarget = {
  readonly port: number;
  /** Comes before every path. */
  readonly prefix: string;
  readonly agent: Agent;
};

export type RequestForTarget = {
  readonly asker?: "ostrel" | "program";
  /** It asks once what is there, and neither changes anything nor stays with what it has found. */
  readonly isGlance?: boolean;
};

/** The program that adds the user's credentials to requests for a cluster. It starts with the first one. */
export type KubeAuthProxyServer = {
  /**
   * The signal ends the waiting only. Once the user has disconnected the cluster, nothing but a program of his
   * own starts it, such as kubectl: it may ask him to log in. Fails where another cluster has taken over the address,
   * and finds that out for all that is no glance.
   */
  readonly getApiTarget: (
    signal: AbortSignal,
    request?: RequestForTarget,
  ) => Promise<Result<ApiTarget>>;
  /** Rejects with whatever keeps it from starting. */
  readonly restart: (signal: AbortSignal) => Promise<void>;
  readonly stop: () => Promise<void>;
  /** Tells that a watch has just brought something, so the cluster lives. */
  readonly takeSignOfLife: () => void;
  /** When it did so last, in milliseconds since 1970. */
  readonly getLastSignOfLife: () => number;
};

export const kubeAuthProxyServerInjectionToken = getInjectionToken2<
  (clusterId: string) => KubeAuthProxyServer
>({ id: "kube-auth-proxy-server", cardinality: "one" })();

/** By this one, all such programs are known to us. */
export const certificateOfKubeAuthProxiesInjectionToken = getServiceInjectionToken<
  Promise<Certificate>
>("certificate-of-kube-auth-proxies");
