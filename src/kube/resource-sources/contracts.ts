import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Loadable } from "#core/utilities/reactive/loadable.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeResourceDefinition } from "#kube/api/create-kube-object-class.ts";
import type { KubeApiOptions } from "#kube/api/kube-api.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";

export type SourceOptions<SomeObject extends KubeObject = KubeObject> = {
  readonly KubeClass: KubeObjectConstructor<SomeObject>;
  /** Without any, those of the whole cluster. Keep the value: another one makes another source. */
  readonly namespaces?: Reactive<readonly string[]>;
  readonly apiOptions?: Partial<KubeApiOptions>;
  /** "type=kubernetes.io/tls" */
  readonly fieldSelector?: string;
  /** "argocd.argoproj.io/secret-type=cluster" */
  readonly labelSelector?: string;
};

export type WatchedResources<SomeObject extends KubeObject = KubeObject> = {
  /** Keeps them current, as observing them does. Gives the function that lets go of them. */
  readonly start: () => Disposer;
  readonly resources: IComputedValue<readonly SomeObject[]>;
  readonly loadable: IComputedValue<Loadable<Result<readonly SomeObject[]>>>;
  /** Rejects when they could not be listed at first. */
  readonly whenListed: () => Promise<unknown>;
};

/** Where the objects of a kind are: `createNamespacedKubeResourceDefinition({ kind: "Lease", apiBase: "/apis/…" })` */
type Place = Omit<KubeResourceDefinition, "namespaced">;

export const createNamespacedKubeResourceDefinition = (place: Place): KubeResourceDefinition => ({
  ...place,
  namespaced: true,
});

export const createNonNamespacedKubeResourceDefinition = (
  place: Place,
): KubeResourceDefinition => ({ ...place, namespaced: false });

type OfDefinition<Given> = (
  definition: KubeResourceDefinition,
  namespaces?: Reactive<readonly string[]>,
) => Given;

/** The same for kinds that have no class. */
export const kubernetesResourcesForClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => OfDefinition<WatchedResources["loadable"]>
>({ id: "kubernetes-resources-for-cluster-injection-token", cardinality: "one" })();

export const watchKubernetesResourcesForClusterInjectionToken = getInjectionToken2<
  () => (clusterId: string) => OfDefinition<WatchedResources>
>({ id: "watch-kubernetes-resources-for-cluster", cardinality: "one" })();

/** Gives the objects of a kind that belongs to the cluster itself. */
export const kubernetesNonNamespacedResourcesForClusterInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => <SomeObject extends KubeObject>(
    KubeClass: KubeObjectConstructor<SomeObject>,
    apiOptions?: Partial<KubeApiOptions>,
  ) => WatchedResources<SomeObject>["loadable"]
>({ id: "kubernetes-non-namespaced-resources-for-cluster-injection-token", cardinality: "one" })();

/**
 * Gives the objects of a kind without a store, listed and watched only while somebody observes them. Who
 * asks for the same shares them:
 *
 *     const getResources = di.inject(kubernetesNamespacedResourcesForClusterInjectionToken, clusterId);
 *     const releases = getResources({ KubeClass: Secret, fieldSelector: "type=helm.sh/release.v1" });
 */
export const kubernetesNamespacedResourcesForClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => {
    <SomeObject extends KubeObject>(
      options: SourceOptions<SomeObject>,
    ): WatchedResources<SomeObject>["loadable"];
    readonly watched: <SomeObject extends KubeObject>(
      options: SourceOptions<SomeObject>,
    ) => WatchedResources<SomeObject>;
  }
>({ id: "kubernetes-namespaced-resources-for-cluster-injection-token", cardinality: "one" })();
