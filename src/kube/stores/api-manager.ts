import { computed, makeObservable, observable, runInAction } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isString } from "#core/utilities/values/guards.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { createKubeApiURL, parseKubeApi } from "#kube/api/paths.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";

type Dependencies = {
  /** Those of the built-in kinds. */
  readonly apis: Reactive<readonly KubeApi[]>;
  readonly stores: Reactive<readonly BaseKubeObjectStore[]>;
  /** Those of all that the cluster serves. */
  readonly servedApis: Reactive<readonly KubeApi[]>;
  readonly createCustomResourceStore: (api: KubeApi) => BaseKubeObjectStore;
  readonly isClusterInUse: Reactive<boolean>;
};

/** Names an object as others do that belong to it. */
export type ObjectReference = {
  readonly kind?: string | undefined;
  readonly apiVersion?: string | undefined;
  readonly name: string;
  readonly namespace?: string | undefined;
};

/** Tells which API of a cluster serves a path, and which store holds its objects. */
export class ApiManagerImpl {
  readonly #dependencies: Dependencies;
  /** The stores made here, by the paths of their APIs. */
  readonly defaultCrdStores = observable.map<string, BaseKubeObjectStore>([], { deep: false });
  #latestApis: ReadonlyMap<string, KubeApi> | undefined;

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    makeObservable(this, { apis: computed });
  }

  /** By their paths. They stay as they are while the cluster is not in use. */
  get apis(): ReadonlyMap<string, KubeApi> {
    if (!this.#latestApis || this.#dependencies.isClusterInUse.get()) {
      this.#latestApis = this.#findApis();
    }

    return this.#latestApis;
  }

  #findApis(): ReadonlyMap<string, KubeApi> {
    const { apis, servedApis } = this.#dependencies;

    // Those of the built-in kinds know more of their objects, though maybe not yet which version is served.
    const settled = apis
      .get()
      .filter((api) => !api.doCheckPreferredVersion || api.apiVersionPreferred !== undefined);

    return new Map([...servedApis.get(), ...settled].map((api) => [api.apiBase, api]));
  }

  /** By a path at the API server, or by what holds for it. */
  getApi(query: string | ((api: KubeApi) => boolean)): KubeApi | undefined {
    return isString(query)
      ? this.apis.get(parseKubeApi(query)?.apiBase ?? "")
      : [...this.apis.values()].find(query);
  }

  getApiByKind(kind: string, apiVersion: string): KubeApi | undefined {
    return this.getApi((api) => api.kind === kind && api.apiVersionWithGroup === apiVersion);
  }

  /** Whether it is of a kind that only the cluster knows. */
  apiIsDefaultCrdApi({ apiBase }: Pick<KubeApi, "apiBase">): boolean {
    const { apis, servedApis } = this.#dependencies;
    const isSame = (api: KubeApi) => api.apiBase === apiBase;

    return servedApis.get().some(isSame) && !apis.get().some(isSame);
  }

  /** What has no store of its own gets one once it is asked for. */
  getStore(query: string | KubeApi | undefined): BaseKubeObjectStore | undefined {
    const api = query && this.getApi(isString(query) ? query : query.apiBase);

    if (!api) {
      return undefined;
    }

    return (
      this.#dependencies.stores.get().find((store) => store.api.apiBase === api.apiBase) ??
      runInAction(() =>
        getOrInsertWith(this.defaultCrdStores, api.apiBase, () =>
          this.#dependencies.createCustomResourceStore(api),
        ),
      )
    );
  }

  /** The path of the object that a reference names. Its namespace is that of the parent unless it says. */
  lookupApiLink(
    { kind, apiVersion = "v1", name, namespace: ownNamespace }: ObjectReference,
    parent?: KubeObject,
  ): string {
    if (!kind) {
      return "";
    }

    const namespace = ownNamespace ?? parent?.getNs();

    const group = apiVersion.includes("/") ? apiVersion.slice(0, apiVersion.indexOf("/")) : "";
    const isOfKind = (candidate: KubeApi) => candidate.kind === kind;

    // The cluster may serve another version. Other add-ons may have kinds of the same name.
    const api =
      this.getApiByKind(kind, apiVersion) ??
      this.getApi((candidate) => isOfKind(candidate) && candidate.apiGroup === group) ??
      this.getApi(isOfKind);

    return (
      api?.formatUrlForNotListing({ name, namespace }) ??
      createKubeApiURL({
        apiPrefix: apiVersion.includes("/") ? "/apis" : "/api",
        apiVersion,
        resource: guessPluralName(kind),
        namespace,
        name,
      })
    );
  }
}

const guessPluralName = (kind: string) => `${kind.toLowerCase()}${kind.endsWith("s") ? "es" : "s"}`;
