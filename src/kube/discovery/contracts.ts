import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { createKubeApiURL } from "#kube/api/paths.ts";

/** Something that a cluster serves: the objects of a kind in one version, or what is below each of them. */
export type ApiResource = {
  /** The group and version that it is asked for in: "apps/v1" */
  readonly servedIn: string;
  /** "deployments" */
  readonly resource: string;
  /** Other names that users know it by: "deployment", "deploy" */
  readonly aliases: readonly string[];
  /** "/scale", or nothing for the objects themselves. */
  readonly subResource: string;
  readonly isNamespaced: boolean;
  /** Those of what it takes: an eviction belongs to the group "policy", a pod to the group "". */
  readonly group: string;
  readonly version: string;
  readonly kind: string;
};

/** The forms in which clusters tell what they serve, the shortest way first: by a single answer. */
export const acceptedDiscovery: string = [
  "application/json;g=apidiscovery.k8s.io;v=v2;as=APIGroupDiscoveryList",
  "application/json;g=apidiscovery.k8s.io;v=v2beta1;as=APIGroupDiscoveryList",
  "application/json",
].join();

/** Gives all that a cluster serves, the preferred version of each group first. It is read again when told to. */
export const discoverApiResourcesInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (options?: { readonly isFresh?: boolean }) => Promise<Result<readonly ApiResource[]>>
>({ id: "discover-api-resources", cardinality: "one" })();

/** Gives what takes the objects of a kind, or nothing where the cluster does not know the kind. */
export const lookupApiResourceInjectionToken = getInjectionToken2<
  (clusterId: string) => (wanted: {
    readonly kind: string;
    /** Empty for the core group. */
    readonly apiGroup: string;
    /** Unless given, the one that the cluster prefers. */
    readonly version?: string;
  }) => Promise<Result<ApiResource | undefined>>
>({ id: "lookup-api-resource", cardinality: "one" })();

/** The path at which an object takes a resource: "/api/v1/namespaces/default/pods/web/eviction" */
export const createApiLink = (
  { servedIn, resource, subResource, isNamespaced }: ApiResource,
  { name, namespace }: Partial<ResourceDescriptor>,
): string =>
  createKubeApiURL({
    apiPrefix: servedIn.includes("/") ? "/apis" : "/api",
    apiVersion: servedIn,
    resource,
    namespace: isNamespaced ? namespace : undefined,
    name,
  }) + subResource;
