/*
 * Reads kinds without namespaces with a single list and a single watch, both under the empty
 * namespace.
 */
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import {
  BaseKubeObjectStore,
  type Loaded,
  type LoadOptions,
  type StoreSubscriptionOptions,
} from "./base-store.ts";

/** The objects of a kind that belong to the cluster itself. */
export class NonNamespacedKubeObjectStore<
  SomeObject extends KubeObject = KubeObject,
> extends BaseKubeObjectStore<SomeObject> {
  get contextItems(): readonly SomeObject[] {
    return this.items;
  }

  getByName(name: string): SomeObject | undefined {
    return this.getByPath(this.api.formatUrlForNotListing({ name }));
  }

  /**
   * Given a controller, the returned function aborts that one, which ends whatever else uses its
   * signal.
   */
  subscribe({
    abortController = new AbortController(),
    ...opts
  }: StoreSubscriptionOptions = {}): Disposer {
    this.watchNamespace({ namespace: "", abortController, opts });

    return () => abortController.abort();
  }

  protected async loadItems(options: LoadOptions): Promise<Loaded<SomeObject> | undefined> {
    const items = await this.listNamespace("", options);

    // No list stays undefined, while an empty list is a result. Nothing held before is kept, since
    // one list covers everything.
    return items && { items, isKept: () => false };
  }
}
