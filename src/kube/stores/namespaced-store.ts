import { computed, makeObservable, observable, runInAction } from "mobx";
import { promise } from "#core/utilities/promises/promises.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { selectReadableNamespaces } from "#kube/namespaces/contracts.ts";
import {
  BaseKubeObjectStore,
  type KubeObjectStoreDependencies,
  type KubeObjectStoreOptions,
  keepItemsNotIn,
  type Loaded,
  type LoadOptions,
  type StoreSubscriptionOptions,
} from "./base-store.ts";

export type NamespacedKubeObjectStoreDependencies = KubeObjectStoreDependencies & {
  /** Those that the user looks at: they are loaded where no others are given. */
  readonly selectedNamespaces: Reactive<readonly string[]>;
  /** Whether one request for the whole cluster does for these namespaces. */
  readonly isLoadingAll: (namespaces: readonly string[]) => boolean;
  /** Those in which the user was found to have any rights. */
  readonly allowedNamespaces?: Reactive<readonly string[] | undefined>;
};

export type NamespacedLoadOptions = LoadOptions & {
  /** Keeps the items of other namespaces. */
  readonly merge?: boolean;
};

/** The objects of a kind that live in namespaces. */
export class NamespacedKubeObjectStore<
  SomeObject extends KubeObject = KubeObject,
> extends BaseKubeObjectStore<SomeObject> {
  declare protected readonly dependencies: NamespacedKubeObjectStoreDependencies;
  /** Whether the user may not list the whole cluster, but maybe some of its namespaces. */
  readonly #isRefusedAsWhole = observable.box(false);

  constructor(
    dependencies: NamespacedKubeObjectStoreDependencies,
    api: KubeApi<SomeObject>,
    options?: KubeObjectStoreOptions,
  ) {
    super(dependencies, api, options);
    makeObservable(this, { itemsFilteredBySelectedNamespaces: computed });
  }

  get contextItems(): readonly SomeObject[] {
    return this.itemsFilteredBySelectedNamespaces;
  }

  get itemsFilteredBySelectedNamespaces(): readonly SomeObject[] {
    const selected = new Set(this.dependencies.selectedNamespaces.get());

    return this.items.filter((item) => selected.has(item.getNs() ?? ""));
  }

  getByName(name: string, namespace?: string): SomeObject | undefined {
    return this.getByPath(this.api.formatUrlForNotListing({ name, namespace }));
  }

  override getReadParts(namespaces: readonly string[]): readonly string[] {
    if (!this.dependencies.isLoadingAll(namespaces)) {
      return namespaces;
    }

    if (!this.#isRefusedAsWhole.get()) {
      return [""];
    }

    return selectReadableNamespaces(namespaces, this.dependencies.allowedNamespaces?.get());
  }

  protected override takeRefusal(namespace: string): void {
    if (namespace === "") {
      runInAction(() => this.#isRefusedAsWhole.set(true));
    }
  }

  override reset(): void {
    super.reset();
    runInAction(() => this.#isRefusedAsWhole.set(false));
  }

  override loadAll(options?: NamespacedLoadOptions): Promise<SomeObject[] | undefined> {
    return super.loadAll(options);
  }

  /** The empty text stands for all namespaces. */
  override subscribe({
    namespaces = this.dependencies.selectedNamespaces.get(),
    abortController = new AbortController(),
    ...opts
  }: StoreSubscriptionOptions = {}): Disposer {
    const isWhole = namespaces.includes("");
    const parts = this.getReadParts(namespaces);

    const watchEach = (names: readonly string[]) => {
      for (const namespace of names) {
        this.watchNamespace({ namespace, abortController, opts });
      }
    };

    if (parts.includes("")) {
      const fallback = () =>
        watchEach(isWhole ? this.dependencies.selectedNamespaces.get() : namespaces);
      this.watchNamespace({ namespace: "", abortController, opts, fallback });
    } else {
      watchEach(parts);
    }

    return () => abortController.abort();
  }

  protected override async loadItems({
    namespaces = this.dependencies.selectedNamespaces.get(),
    merge = true,
    ...options
  }: NamespacedLoadOptions): Promise<Loaded<SomeObject> | undefined> {
    const listed = this.getReadParts(namespaces);
    const outcomes = await Promise.allSettled(
      listed.map((namespace) => this.listNamespace(namespace, options)),
    );

    if (options.reqInit?.signal?.aborted) {
      return undefined;
    }

    if (listed.includes("") && !this.getReadParts(namespaces).includes("")) {
      return this.loadItems({ namespaces, merge, ...options });
    }

    const { values, errors } = promise.fromAllSettled(outcomes);

    // Who is told of each failure gets the rest, where there is any.
    if (errors.length > 0 && (!options.onLoadFailure || values.length === 0)) {
      throw errors[0];
    }

    const loaded = listed.filter((_, index) => outcomes[index]?.status === "fulfilled");

    return {
      items: values.flatMap((items = []) => items),
      // A list of the whole cluster also tells of the namespaces that are gone.
      isKept: merge && !loaded.includes("") ? keepItemsNotIn(loaded) : () => false,
    };
  }
}
