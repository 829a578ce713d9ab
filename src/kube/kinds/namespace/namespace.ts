/*
 * Describes namespaces as a kind of the cluster, with a store that can do without asking the
 * cluster for them. The store gets the set of accessible namespaces for its cluster when it is
 * created. While that set is empty it lists and watches as its base class does; otherwise it makes
 * up one object for each name in the set.
 */
import type { NamespaceSpec, NamespaceStatus } from "kubernetes-types/core/v1.d.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { createKubeApiURL } from "#kube/api/paths.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import type {
  KubeObjectStoreDependencies,
  Loaded,
  LoadOptions,
  StoreSubscriptionOptions,
} from "#kube/stores/base-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class Namespace extends KubeObject<NamespaceSpec, NamespaceStatus> {
  static readonly kind = "Namespace";
  static readonly namespaced = false;
  static readonly apiBase = "/api/v1/namespaces";

  /** "Active", or "Terminating" */
  getStatus(): string {
    return this.status?.phase ?? "-";
  }
}

/** Users who may not list namespaces say which ones they have access to. Those are all there is then. */
export class NamespaceStore extends NonNamespacedKubeObjectStore<Namespace> {
  readonly #accessibleNamespaces: ReadonlySet<string>;

  constructor(
    dependencies: KubeObjectStoreDependencies,
    api: KubeApi<Namespace>,
    accessibleNamespaces: ReadonlySet<string>,
  ) {
    super(dependencies, api);
    this.#accessibleNamespaces = accessibleNamespaces;
  }

  /**
   * With names given there is nothing to watch, so the caller gets a disposer that does nothing
   * and can call it as usual. The size is read on each call, here and in loadItems, and both must
   * decide alike: a watch beside made-up items would mix the two sources.
   */
  override subscribe(options?: StoreSubscriptionOptions): Disposer {
    return this.#accessibleNamespaces.size > 0 ? noop : super.subscribe(options);
  }

  protected override async loadItems(options: LoadOptions): Promise<Loaded<Namespace> | undefined> {
    return this.#accessibleNamespaces.size > 0
      ? { items: Array.from(this.#accessibleNamespaces, getDummyNamespace), isKept: () => false }
      : super.loadItems(options);
  }
}

/**
 * Builds a namespace from its name alone. Having no status, it shows "-" where a fetched one shows
 * its phase. The link is made as for a real one: "shop" gets the path of that namespace under the
 * core API.
 */
const getDummyNamespace = (name: string) => {
  const selfLink = createKubeApiURL({
    apiPrefix: "/api",
    apiVersion: "v1",
    resource: "namespaces",
    name,
  });

  return new Namespace({
    kind: Namespace.kind,
    apiVersion: "v1",
    metadata: { name, uid: "", resourceVersion: "", selfLink },
  });
};

export const namespaceKindBunch = declareClusterKind(Namespace, {
  // The default store knows nothing of the accessible namespaces, so this kind creates its own and
  // looks the set up by cluster.
  createStore: (dependencies, api, di) =>
    new NamespaceStore(
      dependencies,
      api,
      di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, dependencies.clusterId),
    ),
});
export const namespaceApiInjectionToken = namespaceKindBunch.apiInjectionToken;
export const namespaceStoreInjectionToken = namespaceKindBunch.storeInjectionToken;
