import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, type InjectionToken2 } from "#core/container/injection-token.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { createKubeApiURL, parseKubeApi, toResourcePath } from "#kube/api/paths.ts";
import { getNameOfKind } from "#kube/kind-registry/display-names/contracts.ts";
import { getKubeResourceKind, type KubeResourceKind } from "../contracts.ts";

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

export type ResourceOfVersion = {
  readonly apiVersion: string;
  readonly name: string;
  readonly namespace?: string | undefined;
};

/** Gives the path of an object at the API server, in the version that it is known by. */
export const createSelfLinkForKubeResourceInjectionToken = getInjectionToken2<
  () => (resource: ResourceOfVersion) => string
>({ id: "create-self-link-for-kube-resource", cardinality: "one", abstract: true })();

/** Tells of a kind under all of these tokens: `getKubeResourceKindBunch("Pod", "/api/v1/pods", true)` */
export const getKubeResourceKindBunch = (name: string, apiBase: string, isNamespaced: boolean) => {
  const kind = getKubeResourceKind(name);
  const { apiPrefix, resource } = expectDefined(parseKubeApi(apiBase));

  const createSelfLink = ({ namespace, ...names }: ResourceOfVersion) =>
    createKubeApiURL({
      ...names,
      apiPrefix,
      resource,
      namespace: isNamespaced ? namespace : undefined,
    });

  return getInjectableBunch({
    kind,
    kindByPluralName: tell(kubeResourceKindByPluralNameInjectionToken.for(resource), kind),
    apiBase: tell(resourceApiBaseForKindInjectionToken.for(kind), apiBase),
    name: tell(
      nameOfResourceInjectionToken.for(toResourcePath(apiBase)),
      getNameOfKind({ kind: name, apiBase }),
    ),
    isNamespaced: tell(kubeResourceIsNamespacedInjectionToken.for(kind), isNamespaced),
    createSelfLink: tell(createSelfLinkForKubeResourceInjectionToken.for(kind), createSelfLink),
  });
};

const tell = <Known>(injectionToken: InjectionToken2<() => Known>, known: Known) =>
  getInjectable({ id: injectionToken.id, injectionToken, instantiate: () => known });
