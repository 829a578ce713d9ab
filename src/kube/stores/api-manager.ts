import { autorun, observable, runInAction } from "mobx";
import { getOrInsert, getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { DisposerCollection } from "#core/utilities/events/disposer.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isString } from "#core/utilities/values/guards.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { createKubeApiURL, parseKubeApi } from "#kube/api/paths.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";

type Dependencies = {
  readonly apis: Reactive<readonly KubeApi[]>;
  readonly stores: Reactive<readonly BaseKubeObjectStore[]>;
  /** Those of custom resources. */
  readonly crdApis: Reactive<readonly KubeApi[]>;
  readonly createCustomResourceStore: (api: KubeApi) => BaseKubeObjectStore;
  readonly isClusterInUse: Reactive<boolean>;
  readonly cleanup: Pick<DisposerCollection, "push">;
};

/** Names an object as others do that belong to it. */
export type ObjectReference = {
  readonly kind?: string;
  readonly apiVersion?: string;
  readonly name: string;
  readonly namespace?: string | undefined;
};

/** Tells which API of a cluster serves a path, and which store holds its objects. */
export class ApiManagerImpl {
  readonly apis = observable.map<string, KubeApi>([], { deep: false });
  readonly defaultCrdStores = observable.map<string, BaseKubeObjectStore>([], { deep: false });
  readonly #dependencies: Dependencies;

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    dependencies.cleanup.push(autorun(() => this.#update()));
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

  /** Whether it is that of a custom resource. */
  apiIsDefaultCrdApi({ apiBase }: KubeApi): boolean {
    return this.#dependencies.crdApis.get().some((api) => api.apiBase === apiBase);
  }

  /** Custom resources get a store once it is asked for. */
  getStore(query: string | KubeApi | undefined): BaseKubeObjectStore | undefined {
    const api = query && this.getApi(isString(query) ? query : query.apiBase);

    if (!api) {
      return undefined;
    }

    const store = this.#dependencies.stores.get().find((each) => each.api.apiBase === api.apiBase);

    if (store || !this.apiIsDefaultCrdApi(api)) {
      return store;
    }

    return runInAction(() =>
      getOrInsertWith(this.defaultCrdStores, api.apiBase, () =>
        this.#dependencies.createCustomResourceStore(api),
      ),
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
    const api = this.getApiByKind(kind, apiVersion);

    if (api) {
      return api.formatUrlForNotListing({ name, namespace });
    }

    const resource = `${kind.toLowerCase()}${kind.endsWith("s") ? "es" : "s"}`;
    const [guess, ...otherGuesses] = ["/apis", "/api"].map((apiPrefix) =>
      createKubeApiURL({ apiPrefix, apiVersion, resource, namespace, name }),
    ) as [string, string];

    return (
      [guess, ...otherGuesses].find((path) => this.getApi(path)) ??
      this.getApi((each) => each.kind === kind)?.formatUrlForNotListing({ name, namespace }) ??
      guess
    );
  }

  #update(): void {
    const { apis, crdApis, isClusterInUse } = this.#dependencies;

    if (!isClusterInUse.get()) {
      return;
    }

    const current = new Map(apis.get().map((api) => [api.apiBase, api]));

    for (const api of crdApis.get()) {
      getOrInsert(current, api.apiBase, api);
    }

    runInAction(() => this.apis.replace(current));
  }
}
