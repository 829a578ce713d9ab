import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { FetchInit } from "#core/fetch/contracts.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { Convert } from "#core/utilities/parsers/json.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { JsonApi } from "#kube/api/json-api.ts";
import type { KubeApi, KubeApiClass, KubeApiOptions } from "#kube/api/kube-api.ts";
import type { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";

// The proxy in main by which windows and programs reach clusters

/** Its host, with its port, under which each cluster has a name: "ostrel.localhost:41234". */
export const hostHeaderBaseForInternalApisInjectionToken = getInjectionToken2<() => string>({
  id: "host-header-base-for-internal-apis",
  cardinality: "zero-or-one",
})();

/** Where every program on this computer finds it: "https://127.0.0.1:41234" */
export const serverAddressForInternalApisInjectionToken = getServiceInjectionToken<string>(
  "server-address-for-internal-apis",
);

/** The certificate by which it is known, as PEM. */
export const ostrelProxyCertificateInjectionToken = getServiceInjectionToken<Promise<string>>(
  "ostrel-proxy-certificate",
);

/** Tells windows the certificate. */
export const ostrelProxyCertificateChannel = getRequestChannel<void, string>(
  "ostrel-proxy-certificate",
);

/** Settles once it serves. */
export const ostrelProxyInitializationBarrierInjectionToken = getInjectionToken2<
  () => () => Promise<void>
>({ id: "ostrel-proxy-initialization-barrier", cardinality: "zero-or-one" })();

/** The path of all that the proxy has for clusters, each below its id: "/clusters/<id>/kube-api/api/v1/pods". */
export const pathOfClusters = "/clusters/";

/** There, the paths of a cluster's own API begin with it. */
export const apiKubePrefix = "/kube-api";

/** So do those of what features have in main for a cluster. */
export const apiPrefix = "/cluster-routes";

// Requests to a cluster

/** The platform's `fetch` for what a cluster's API server has at a path: `fetchFromCluster("/version")` */
export const fetchFromClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => (path: string, init?: RequestInit) => Promise<Response>
>({ id: "fetch-from-cluster", cardinality: "one" })();

/** Speaks with a cluster's API server. */
export const kubeJsonApiInjectionToken = getInjectionToken2<(clusterId: string) => KubeJsonApi>({
  id: "kube-json-api",
  cardinality: "one",
})();

/**
 * Gives of all objects no more than their metadata, for who needs to know only that they are there, and when
 * they change. A `KubeApi` takes it as `request`.
 */
export const kubeMetadataApiInjectionToken = getInjectionToken2<(clusterId: string) => KubeJsonApi>(
  { id: "kube-metadata-api", cardinality: "one" },
)();

/** `createKubeApiForCluster(clusterId, Pod)` speaks of the pods of a cluster. */
export const createKubeApiForClusterInjectionToken = getServiceInjectionToken<
  <SomeObject extends KubeObject>(
    clusterId: string,
    objectConstructor: KubeObjectConstructor<SomeObject>,
    ApiClass?: KubeApiClass<SomeObject>,
    options?: Partial<KubeApiOptions<SomeObject>>,
  ) => KubeApi<SomeObject>
>("create-kube-api-for-cluster");

/** One or several, as PEM. */
type Certificates = string | Uint8Array | readonly (string | Uint8Array)[];

/** How to reach an API server that is none of the user's clusters. */
export type KubeConnection = {
  readonly cluster: {
    readonly server: string;
    readonly skipTLSVerify?: boolean;
    readonly caData?: Certificates;
  };
  readonly user: {
    /** A function is asked before each request. */
    readonly token?: string | (() => Promise<string>);
    readonly clientCertificateData?: Certificates;
    readonly clientKeyData?: Certificates;
  };
  /** In place of one with these certificates. */
  readonly agent?: FetchInit["agent"];
};

/** `createKubeApiForConnection({ cluster: { server }, user: { token } }, Pod)` */
export const createKubeApiForConnectionInjectionToken = getServiceInjectionToken<
  <SomeObject extends KubeObject>(
    connection: KubeConnection,
    objectConstructor: KubeObjectConstructor<SomeObject>,
    ApiClass?: KubeApiClass<SomeObject>,
  ) => KubeApi<SomeObject>
>("create-kube-api-for-connection");

/** Asks main for what features have for a cluster there. Only in windows. */
export const apiBaseInjectionToken = getInjectionToken2<(clusterId: string) => JsonApi>({
  id: "api-base",
  cardinality: "one",
})();

type Query = Iterable<readonly [name: string, value: string | number | boolean]>;

export type ApiKubeRequest = {
  /** As the cluster knows it: "/api/v1/pods". */
  readonly path: string;
  readonly query?: Query;
  readonly init?: RequestInit;
  /** Converts each value of the answer. */
  readonly reviver?: Convert;
};

export type ApiKubeChange = {
  readonly path: string;
  readonly query?: Query;
  readonly data?: unknown;
  readonly init?: RequestInit;
};

type ForCluster<Request> = (
  clusterId: string,
) => (request: Request) => Promise<Result<unknown, Error>>;

export const apiKubeGetInjectionToken = getInjectionToken2<ForCluster<ApiKubeRequest>>({
  id: "api-kube-get",
  cardinality: "one",
})();

export const apiKubePostInjectionToken = getInjectionToken2<ForCluster<ApiKubeChange>>({
  id: "api-kube-post",
  cardinality: "one",
})();

/** `init.headers` tells of which kind the patch is. */
export const apiKubePatchInjectionToken = getInjectionToken2<ForCluster<ApiKubeChange>>({
  id: "api-kube-patch",
  cardinality: "one",
})();

export const apiKubeDeleteInjectionToken = getInjectionToken2<ForCluster<ApiKubeChange>>({
  id: "api-kube-delete",
  cardinality: "one",
})();

/** Gives the parsed answer. A form as the body keeps its own content type. */
export const kubeFetchJsonInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (
    path: string,
    init?: Pick<RequestInit, "method" | "body" | "signal">,
  ) => Promise<Result<unknown, Error>>
>({ id: "kube-fetch-json", cardinality: "one" })();
