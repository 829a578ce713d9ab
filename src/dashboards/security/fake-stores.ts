/*
 * Provides stores whose objects live in memory alone. Loading answers from what is held, a patch
 * changes the held object, and creating, updating or removing is refused. FollowingStore builds on
 * this: once subscribed, it derives its objects from other stores in a reaction and replaces its
 * items and loading flags together.
 */
import { merge, omit } from "es-toolkit";
import { reaction, runInAction, when } from "mobx";
import { onAbort } from "#core/utilities/events/abort.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import type { PatchBody } from "#kube/api/requests.ts";
import type { BaseKubeObjectStore, StoreSubscriptionOptions } from "#kube/stores/base-store.ts";
import {
  NamespacedKubeObjectStore,
  type NamespacedKubeObjectStoreDependencies,
} from "#kube/stores/namespaced-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";

// Stores of objects that the application makes up itself. No cluster can be asked for them.

const refuse = async (): Promise<never> => {
  // Thrown in an async function, so callers get a rejected promise and not an error at the call.
  throw new Error("This object is not in the cluster, so it can't be changed there");
};

/**
 * A path that can't be parsed, or that holds no name, is itself taken as the name to look up.
 */
const findHeld = <Item extends KubeObject>(store: BaseKubeObjectStore<Item>, path: string) => {
  const { name = path } = parseKubeApi(path) ?? {};

  return expectDefined(store.getById(name), `No resource found for id ${name}`) as Item;
};

const logSubscription = (logInfo: (message: string) => void): Disposer => {
  logInfo("[OSTREL-SECURITY] Fake store subscribed");

  return () => logInfo("[OSTREL-SECURITY] Fake store unsubscribed");
};

const patchHeld = <Item extends KubeObject>(
  store: BaseKubeObjectStore<Item>,
  { selfLink }: Item,
  patch: PatchBody,
): Item => {
  // A JSON Patch is a list of operations, which the merge below would not carry out.
  if (Array.isArray(patch)) {
    throw new Error("Using JsonPatch is not supported");
  }

  const held = expectDefined(store.getByPath(selfLink), `No resource found for ${selfLink}`);
  // The merge writes into its first argument, so it gets a copy made by way of JSON, and the held
  // object stays as it was. A patch of { metadata: { labels: { a: "1" } } } leaves the other
  // labels alone.
  const changed = new store.api.objectConstructor(
    merge(JSON.parse(JSON.stringify(held)), patch as Record<string, unknown>),
  );
  // Stored under the link of the old object, so that it takes that one's place.
  runInAction(() => store.itemsState.set(selfLink, changed));

  return changed;
};

export class NamespacedFakeStore<
  Item extends KubeObject = KubeObject,
> extends NamespacedKubeObjectStore<Item> {
  override async loadAll(): Promise<Item[]> {
    return this.getItems();
  }

  override async loadFromPath(path: string): Promise<Item> {
    return findHeld<Item>(this, path);
  }

  override async patch(item: Item, patch: PatchBody): Promise<Item> {
    return patchHeld<Item>(this, item, patch);
  }

  override create(): Promise<never> {
    return refuse();
  }

  override update(): Promise<never> {
    return refuse();
  }

  override remove(): Promise<never> {
    return refuse();
  }

  /**
   * There is nothing to watch, so subscribing and its disposer do no more than log.
   */
  override subscribe(_options?: StoreSubscriptionOptions): Disposer {
    return logSubscription(this.dependencies.logInfo);
  }
}

/** The same for objects that are in no namespace. */
export class NonNamespacedFakeStore<
  Item extends KubeObject = KubeObject,
> extends NonNamespacedKubeObjectStore<Item> {}

// A class can extend just one base, so the overrides are copied from the namespaced store. The
// constructor is left out to keep this class's own. Copied methods must not use super or private
// fields: super would still lead to the namespaced base, and private fields would be missing on
// these instances.
Object.defineProperties(
  NonNamespacedFakeStore.prototype,
  omit(Object.getOwnPropertyDescriptors(NamespacedFakeStore.prototype), ["constructor"]),
);

export type Sources = {
  /** Without these there is nothing to show. */
  readonly needed: Reactive<readonly BaseKubeObjectStore[]>;
  /** What they hold is added as it comes. */
  readonly helpful?: Reactive<readonly BaseKubeObjectStore[]>;
  readonly subscribeStores: (stores: Reactive<readonly BaseKubeObjectStore[]>) => Disposer;
};

/** Makes its objects of what other stores hold, and makes them anew as that changes. */
export abstract class FollowingStore<Item extends KubeObject> extends NamespacedFakeStore<Item> {
  readonly #sources: Sources;

  constructor(
    dependencies: NamespacedKubeObjectStoreDependencies,
    api: KubeApi<Item>,
    sources: Sources,
  ) {
    super(dependencies, api);
    // Private fields are set after super returns, so the constructor of the base must not read
    // madeOf.
    this.#sources = sources;
  }

  override get madeOf(): readonly BaseKubeObjectStore[] {
    const { needed, helpful } = this.#sources;

    return [...needed.get(), ...(helpful?.get() ?? [])];
  }

  /**
   * Runs inside the reaction of subscribe, so the observables it reads are tracked and a change in
   * them makes the items anew. It must be synchronous for that, and should change no state.
   */
  protected abstract makeItems(): readonly Item[];

  /** Lists leave out what is in none of the namespaces that the user looks at. Not all of these are in one. */
  override get contextItems(): readonly Item[] {
    return this.items;
  }

  override async loadFromPath(path: string): Promise<Item> {
    const { name = path } = parseKubeApi(path) ?? {};
    // Waits until the object is there, or until loading has ended either way. These flags are set
    // by the reaction in subscribe, so a subscription should be running.
    await when(() => this.isLoaded || this.failedLoading || this.getByPath(path) !== undefined);

    return expectDefined(this.getByPath(path), `No resource found for id ${name}`) as Item;
  }

  /**
   * The disposer works by aborting the controller, even one that the caller passed in, so whatever
   * else listens to that controller ends as well.
   */
  override subscribe({
    abortController = new AbortController(),
  }: StoreSubscriptionOptions = {}): Disposer {
    const { needed, helpful, subscribeStores } = this.#sources;
    const releases = [needed, ...(helpful ? [helpful] : [])].map(subscribeStores);

    const stopFollowing = reaction(
      () => {
        // Read inside the reaction, so that a change of the list itself is followed too, and not
        // just changes within its stores.
        const stores = needed.get();
        const items = this.makeItems();

        // Helpful stores don't count for the flags. If one of two needed stores is complete and
        // the other failed, this is loaded as soon as there is an item, and has failed at the same
        // time.
        return {
          items,
          isLoading: stores.some((store) => store.isLoading),
          // Nothing more comes of a store that could not be loaded. That there is nothing at all is not known then.
          isLoaded: stores.every(
            (store) => store.isComplete || (store.failedLoading && items.length > 0),
          ),
          failedLoading: stores.some((store) => store.failedLoading),
        };
      },
      ({ items, ...state }) => {
        // One action for both, so observers don't see new items with old flags. Replacing the
        // whole map also drops objects that are no longer made.
        runInAction(() => {
          this.itemsState.replace(items.map((item) => [item.selfLink, item] as const));
          Object.assign(this, state);
        });
      },
      { delay: 100, fireImmediately: true },
    );

    // Following stops before the sources are released, so that what they do on release can't
    // change the items any more.
    onAbort(abortController.signal, () => {
      stopFollowing();

      for (const release of releases) {
        release();
      }
    });

    return () => abortController.abort();
  }
}
