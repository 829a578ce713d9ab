import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type InjectionToken2,
} from "#core/container/injection-token.ts";
import { readOnce, type Subscribable } from "#core/subscribables/contracts.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { createKubeApiURL, parseKubeApi, toResourcePath } from "#kube/api/paths.ts";
import { getKubeResourceName, getNameOfKind } from "#kube/kind-registry/display-names/contracts.ts";
import {
  getKubeResourceKind,
  getKubernetesApiVersion,
  type KubeResource,
  type KubeResourceKind,
  type KubernetesApiVersion,
  kubeResourceInjectionToken,
  kubeResourcesInjectionToken,
} from "../contracts.ts";

// What is known of each kind that a feature has registered. The tokens are specialised by what is known
// already: `di.inject(kubeResourceKindByPluralNameInjectionToken.for("pods"))`

/** The kind of "pods". There is none to inject for an unknown name. */
export const kubeResourceKindByPluralNameInjectionToken = getInjectionToken2<
  () => KubeResourceKind
>({ id: "kube-resource-kind-by-plural-name", cardinality: "one", abstract: true })();

/** "/api/v1/pods" for `podKind` */
export const resourceApiBaseForKindInjectionToken = getInjectionToken2<() => string>({
  id: "resource-api-base-for-kind",
  cardinality: "one",
  abstract: true,
})();

export const kubeResourceIsNamespacedInjectionToken = getInjectionToken2<() => boolean>({
  id: "kube-resource-is-namespaced",
  cardinality: "one",
  abstract: true,
})();

/** "Git Repositories" for the page that lists them: "/apis/source.toolkit.fluxcd.io/gitrepositories" */
export const nameOfResourceInjectionToken = getInjectionToken2<() => string>({
  id: "name-of-resource",
  cardinality: "one",
  abstract: true,
})();

/** The plural in words of what a cluster serves at such a path: "Vertical Pod Autoscalers" */
export const getNameOfResource = (di: Pick<Di, "injectMany">, path: string): string =>
  di.injectMany(nameOfResourceInjectionToken.for(path))[0] ?? getKubeResourceName(path);

export type ResourceOfVersion = {
  readonly apiVersion: string;
  readonly name: string;
  readonly namespace?: string | undefined;
};

/** Gives the path of an object at the API server, in the version that it is known by. */
export const createSelfLinkForKubeResourceInjectionToken = getInjectionToken2<
  () => (resource: ResourceOfVersion) => string
>({ id: "create-self-link-for-kube-resource", cardinality: "one", abstract: true })();

/** "pods" and "/api/v1/pods" are of `podKind`. */
export const kubeResourceKindByApiBaseInjectionToken = getInjectionToken2<() => KubeResourceKind>({
  id: "kube-resource-kind-by-api-base",
  cardinality: "one",
  abstract: true,
})();

/** Gives the path of a custom resource, whose kind nobody need have registered. */
export const createSelfLinkForCustomResourceInjectionToken = getServiceInjectionToken<
  (resource: ResourceOfVersion & { readonly pluralResourceName: string }) => string
>("create-self-link-for-custom-resource");

/** Gives the version that a kind is known by now for an older one: "batch/v1" for "batch/v1beta1". */
export const normalizeApiVersionForKindInjectionToken = getInjectionToken2<
  () => (apiVersion: string) => string
>({ id: "normalize-api-version-for-kind", cardinality: "zero-or-one" })();

// The objects of a kind as plain data, for its kind: `di.inject(resourcesInjectionToken.for(podKind))(clusterId)`

type Resources = Subscribable<readonly KubeResource[]>;
type ReferenceTo<Found> = (clusterId: string, reference: ResourceDescriptor) => Found;

/** Those that the user may see. */
export const resourcesInjectionToken = getInjectionToken2<() => (clusterId: string) => Resources>({
  id: "resources-of-kind",
  cardinality: "one",
  abstract: true,
})();

export const namespaceResourcesInjectionToken = getInjectionToken2<
  () => (clusterId: string, namespace: string) => Resources
>({ id: "namespace-resources-of-kind", cardinality: "one", abstract: true })();

export const resourceInjectionToken = getInjectionToken2<
  () => ReferenceTo<Subscribable<KubeResource | undefined>>
>({ id: "resource-of-kind", cardinality: "one", abstract: true })();

/** For who needs it once, as it is now. */
export const getResourceInjectionToken = getInjectionToken2<
  () => ReferenceTo<Promise<KubeResource | undefined>>
>({ id: "get-resource-of-kind", cardinality: "one", abstract: true })();

const getReadingBunch = (kind: KubeResourceKind, apiVersion: KubernetesApiVersion) => ({
  resources: getInjectable2({
    id: `resources-of-${kind}`,
    injectionToken: resourcesInjectionToken.for(kind),
    consumptions: [kubeResourcesInjectionToken],
    instantiate: (di) => () => (clusterId) =>
      di.inject(kubeResourcesInjectionToken)()(kind, apiVersion, clusterId),
  }),
  namespaceKubeResourcesForKind: getInjectable2({
    id: `namespace-resources-of-${kind}`,
    injectionToken: namespaceResourcesInjectionToken.for(kind),
    consumptions: [kubeResourcesInjectionToken],
    instantiate: (di) => () => (clusterId, namespace) =>
      di.inject(kubeResourcesInjectionToken)()(kind, apiVersion, clusterId, namespace),
  }),
  kubeResourceForKind: getInjectable2({
    id: `resource-of-${kind}`,
    injectionToken: resourceInjectionToken.for(kind),
    consumptions: [kubeResourceInjectionToken],
    instantiate: (di) => () => (clusterId, reference) =>
      di.inject(kubeResourceInjectionToken)()(kind, apiVersion, clusterId, reference),
  }),
  getKubeResourceForKind: getInjectable2({
    id: `get-resource-of-${kind}`,
    injectionToken: getResourceInjectionToken.for(kind),
    consumptions: [kubeResourceInjectionToken],
    instantiate: (di) => () => (clusterId, reference) =>
      readOnce(di.inject(kubeResourceInjectionToken)()(kind, apiVersion, clusterId, reference)),
  }),
});

/** Tells of a kind under all of these tokens: `getKubeResourceKindBunch("Pod", "/api/v1/pods", true)` */
export const getKubeResourceKindBunch = (name: string, apiBase: string, isNamespaced: boolean) => {
  const kind = getKubeResourceKind(name);
  const { apiPrefix, resource, apiVersionWithGroup } = expectDefined(parseKubeApi(apiBase));

  const createSelfLink = ({ namespace, ...names }: ResourceOfVersion) =>
    createKubeApiURL({
      ...names,
      apiPrefix,
      resource,
      namespace: isNamespaced ? namespace : undefined,
    });

  return getInjectableBunch({
    kind,
    consumables: {
      resourcesInjectionToken: resourcesInjectionToken.for(kind),
      resourceInjectionToken: resourceInjectionToken.for(kind),
      getResourceInjectionToken: getResourceInjectionToken.for(kind),
      namespaceResourcesInjectionToken: namespaceResourcesInjectionToken.for(kind),
      createSelfLinkInjectionToken: createSelfLinkForKubeResourceInjectionToken.for(kind),
      kindByPluralNameInjectionToken: kubeResourceKindByPluralNameInjectionToken.for(resource),
    },
    ...getReadingBunch(kind, getKubernetesApiVersion(apiVersionWithGroup)),
    kindByApiBase: tell(kubeResourceKindByApiBaseInjectionToken.for(apiBase), kind),
    kindByPluralName: tell(kubeResourceKindByPluralNameInjectionToken.for(resource), kind),
    apiBaseInjectable: tell(resourceApiBaseForKindInjectionToken.for(kind), apiBase),
    name: tell(
      nameOfResourceInjectionToken.for(toResourcePath(apiBase)),
      getNameOfKind({ kind: name, apiBase }),
    ),
    isNamespaced: tell(kubeResourceIsNamespacedInjectionToken.for(kind), isNamespaced),
    createSelfLinkForKubeResource: tell(
      createSelfLinkForKubeResourceInjectionToken.for(kind),
      createSelfLink,
    ),
  });
};

const tell = <Known>(injectionToken: InjectionToken2<() => Known>, known: Known) =>
  getInjectable({ id: injectionToken.id, injectionToken, instantiate: () => known });
