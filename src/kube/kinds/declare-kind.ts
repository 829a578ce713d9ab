import { kebabCase } from "es-toolkit";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { InjectionToken, InjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { kubeApiInjectionToken } from "#kube/api/contracts.ts";
import type { KubeApi, KubeApiClass, KubeApiOptions } from "#kube/api/kube-api.ts";
import { isOfKind, type KubeObject, type KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import type { ObjectRequest } from "#kube/api/requests.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { getKubeResourceKindBunch } from "#kube/kind-registry/lookups/contracts.ts";
import type {
  BaseKubeObjectStore,
  KubeObjectStoreDependencies,
  KubeObjectStoreOptions,
} from "#kube/stores/base-store.ts";
import {
  kubeObjectStoreInjectionToken,
  kubeObjectStoreLifecycle,
  type StoreParameter,
} from "#kube/stores/contracts.ts";
import {
  NamespacedKubeObjectStore,
  type NamespacedKubeObjectStoreDependencies,
} from "#kube/stores/namespaced-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import {
  namespacedStoreDependenciesInjectable,
  storeDependenciesInjectable,
} from "#kube/stores/store-dependencies.ts";
import { declareAction, expectFound } from "./declare-action.ts";

export type KindClass<SomeObject extends KubeObject> = KubeObjectConstructor<SomeObject> & {
  readonly kind: string;
  readonly apiBase: string;
  readonly namespaced: boolean;
};

/** A kind as the functions below declare it, for all that is made of its class and its stores. */
export type DeclaredKind<SomeObject extends KubeObject = KubeObject> = {
  readonly kindClass: KindClass<SomeObject>;
  readonly storeInjectionToken: InjectionToken<
    MaybePromise<BaseKubeObjectStore<SomeObject>>,
    StoreParameter
  >;
};

type ApiOptions<SomeObject extends KubeObject, Api extends KubeApi<SomeObject>> = {
  /** Adds verbs to those that every API has. */
  readonly ApiClass?: KubeApiClass<SomeObject, Api>;
  readonly api?: Partial<KubeApiOptions<SomeObject>>;
};

/** Declares what can only be asked for, as no objects of it are kept: reviews and measurements. */
export const declareApi = <
  SomeObject extends KubeObject,
  Api extends KubeApi<SomeObject> = KubeApi<SomeObject>,
>(
  kindClass: KindClass<SomeObject>,
  { ApiClass, api }: ApiOptions<SomeObject, Api> = {},
) => {
  const { kind } = kindClass;

  // What stands on a specific token is among all that the general one gives.
  const apiInjectionToken = kubeApiInjectionToken.for(kind) as unknown as InjectionToken2<
    (clusterId: string) => Api
  >;

  return getInjectableBunch({
    apiInjectionToken,
    api: getInjectable({
      id: `${kebabCase(kind)}-api`,
      injectionToken: apiInjectionToken,
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (di, clusterId: string) =>
        di.inject(createKubeApiForClusterInjectionToken)(
          clusterId,
          kindClass,
          ApiClass,
          api,
        ) as Api,
    }),
  });
};

const declareKind = <SomeObject extends KubeObject, Api extends KubeApi<SomeObject>>(
  kindClass: KindClass<SomeObject>,
  options: ApiOptions<SomeObject, Api>,
) => {
  const { kind, apiBase, namespaced } = kindClass;
  const apiVersion = parseKubeApi(apiBase)?.apiVersionWithGroup ?? "";
  const declaredApi = declareApi(kindClass, options);

  const getting = declareAction(`get-${kebabCase(kind)}`, (di, clusterId) => {
    const api = di.inject(declaredApi.apiInjectionToken, clusterId);

    return async (request: ObjectRequest): Promise<Result<SomeObject>> => {
      const { name, namespace = "default" } = request.desc;
      const place = namespaced ? ` in namespace "${namespace}"` : "";

      return expectFound(`Failed to find ${kind} "${name}"${place}`)(await api.getV2(request));
    };
  });

  return {
    ...declaredApi,
    ...getKubeResourceKindBunch(kind, apiBase, namespaced),
    kindClass,
    getting,
    /** For who needs an object once, as it is now. */
    getResourceInjectionToken: getting.injectionToken,
    isOfKind: (object: unknown): object is SomeObject => isOfKind(object, [{ apiVersion, kind }]),
  };
};

type Options<
  SomeObject extends KubeObject,
  Api extends KubeApi<SomeObject>,
  StoreDependencies,
  Store,
> = ApiOptions<SomeObject, Api> & {
  /** For the usual store. */
  readonly store?: KubeObjectStoreOptions;
  /** For a store that does more than the usual one. */
  readonly createStore?: (dependencies: StoreDependencies, api: Api, di: Di) => Store;
};

/**
 * Declares a kind whose objects live in namespaces, by its class:
 *
 *     export const leaseKindBunch = declareNamespacedKind(Lease);
 *     export const leaseApiInjectionToken = leaseKindBunch.apiInjectionToken;
 *     export const leaseStoreInjectionToken = leaseKindBunch.storeInjectionToken;
 *
 * Each cluster has one API and one store of it. The store is a promise, since it waits until it is known
 * which namespaces the user looks at.
 */
export const declareNamespacedKind = <
  SomeObject extends KubeObject,
  Api extends KubeApi<SomeObject> = KubeApi<SomeObject>,
  Store extends NamespacedKubeObjectStore<SomeObject> = NamespacedKubeObjectStore<SomeObject>,
>(
  kindClass: KindClass<SomeObject>,
  options: Options<
    SomeObject,
    Api,
    NamespacedKubeObjectStoreDependencies,
    MaybePromise<Store>
  > = {},
) => {
  const declared = declareKind(kindClass, options);
  const storeInjectionToken = getStoreToken<Promise<Store>>(kindClass.kind);

  const {
    createStore = (dependencies, api) =>
      new NamespacedKubeObjectStore(dependencies, api, options.store) as Store,
  } = options;

  return getInjectableBunch({
    ...declared,
    storeInjectionToken,
    store: getInjectable({
      id: `${kebabCase(kindClass.kind)}-store`,
      injectionToken: storeInjectionToken,
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: async (di, { clusterId }: StoreParameter) =>
        createStore(
          await di.inject(namespacedStoreDependenciesInjectable, clusterId),
          di.inject(declared.apiInjectionToken, clusterId),
          di,
        ),
    }),
  });
};

/** Declares a kind whose objects belong to the cluster itself. Its store is there at once. */
export const declareClusterKind = <
  SomeObject extends KubeObject,
  Api extends KubeApi<SomeObject> = KubeApi<SomeObject>,
  Store extends NonNamespacedKubeObjectStore<SomeObject> = NonNamespacedKubeObjectStore<SomeObject>,
>(
  kindClass: KindClass<SomeObject>,
  options: Options<SomeObject, Api, KubeObjectStoreDependencies, Store> = {},
) => {
  const declared = declareKind(kindClass, options);
  const storeInjectionToken = getStoreToken<Store>(kindClass.kind);

  const {
    createStore = (dependencies, api) =>
      new NonNamespacedKubeObjectStore(dependencies, api, options.store) as Store,
  } = options;

  return getInjectableBunch({
    ...declared,
    storeInjectionToken,
    store: getInjectable({
      id: `${kebabCase(kindClass.kind)}-store`,
      injectionToken: storeInjectionToken,
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: (di, { clusterId }: StoreParameter) =>
        createStore(
          di.inject(storeDependenciesInjectable, clusterId),
          di.inject(declared.apiInjectionToken, clusterId),
          di,
        ),
    }),
  });
};

const getStoreToken = <Store>(kind: string) =>
  kubeObjectStoreInjectionToken.for(kind) as unknown as InjectionToken<Store, StoreParameter>;
