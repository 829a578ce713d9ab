import { sum } from "es-toolkit";
import {
  computed,
  createAtom,
  makeObservable,
  observable,
  observe,
  reaction,
  runInAction,
} from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { chainSignal, onAbort } from "#core/utilities/events/abort.ts";
import type { DisposerCollection } from "#core/utilities/events/disposer.ts";
import { expectDefined, isObject, noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import {
  type KubeObject,
  type Labels,
  type ResourceDescriptor,
  readKubeObject,
} from "#kube/api/kube-object.ts";
import { getErrorStatus, nameIsTaken } from "#kube/api/kube-status.ts";
import { type PatchStrategy, parseKubeApi } from "#kube/api/paths.ts";
import type { PatchBody } from "#kube/api/requests.ts";
import type { KubeWatchEvent } from "#kube/api/watch.ts";
import { bindMethods } from "./bind-methods.ts";
import { createChangesSinceList } from "./changes-since-list.ts";

export type KubeObjectStoreDependencies = {
  readonly clusterId: string;
  readonly logDebug: Log;
  readonly logInfo: Log;
  readonly logWarning: Log;
  readonly logError: Log;
  /** One that ends with the application. Extensions of older versions give `eventsCleanup` instead. */
  readonly setTimer?: SetTimer;
  /** Takes the function that ends the gathering of changes. */
  readonly eventsCleanup?: Pick<DisposerCollection, "push">;
  /** Whether the user has the right to. Clusters keep records of who asks for what he may not see. */
  readonly mayList?: (api: KubeApi) => boolean;
};

export type KubeObjectStoreOptions = {
  /** A list ends with the page that reaches it. */
  readonly limit?: number;
  /** Lets the server leave out what is not of interest: "type=helm.sh/release.v1" */
  readonly fieldSelector?: string | undefined;
  /** The same by labels: "argocd.argoproj.io/secret-type=cluster" */
  readonly labelSelector?: string | undefined;
  /** For how long changes are gathered before they are shown, in milliseconds. */
  readonly watchEventsUpdaterDelay?: number;
};

export type LoadOptions = {
  /** Of objects that live in namespaces. Unless given, those that the user looks at. */
  readonly namespaces?: readonly string[] | undefined;
  readonly reqInit?: RequestInit;
  /** Told of each failure. Nothing that could be loaded is lost by it then. */
  readonly onLoadFailure?: ((error: FailedLoadError) => void) | undefined;
  /** Lets only so many requests run at once. */
  readonly rateLimiter?: <Outcome>(list: () => Promise<Outcome>) => () => Promise<Outcome>;
};

export type StoreSubscriptionOptions = Pick<LoadOptions, "namespaces"> & {
  readonly onLoadFailure?: ((error: unknown) => void) | undefined;
  readonly onLoadSuccess?: (() => void) | undefined;
  readonly abortController?: AbortController;
};

type WatchParameters = {
  /** Empty for all namespaces. */
  readonly namespace: string;
  readonly abortController: AbortController;
  readonly opts?: Pick<StoreSubscriptionOptions, "onLoadFailure" | "onLoadSuccess">;
  /** Called when the server refuses this watch for good. */
  readonly fallback?: () => void;
};

/** An item beside the self link that it is known by. */
type Entry<SomeObject> = readonly [selfLink: string, item: SomeObject];

/** The items of a list, and which of those that were there stay beside them. */
export type Loaded<SomeObject> = {
  readonly items: readonly SomeObject[];
  readonly isKept: (entry: Entry<KubeObject>) => boolean;
};

export class FailedLoadError extends Error {
  override readonly name = "FailedLoadError";
  /** Empty when all were to be loaded at once. */
  readonly namespace: string;

  constructor(apiBase: string, namespace: string, cause: unknown) {
    super(`Failed to load ${apiBase}`, { cause });
    this.namespace = namespace;
  }
}

export const getResourceDescriptor = ({
  metadata: { name, namespace, uid },
}: Pick<KubeObject, "metadata">): ResourceDescriptor => ({
  name,
  ...(namespace && { namespace }),
  ...(uid && { uid }),
});

/** Whether what was to be removed went by itself meanwhile, which comes to the same. */
const isGone = (error: unknown) =>
  getErrorStatus(error) === 404 || formatUnknownError(error) === nameIsTaken;

/** `pods.filter(byLabels({ app: "web" }))` */
export const byLabels =
  (labels: Labels) =>
  ({ metadata }: Pick<KubeObject, "metadata">): boolean =>
    Object.entries(labels).every(([name, value]) => metadata.labels?.[name] === value);

/** `[...store.itemsState].filter(keepItemsNotIn(["default"]))` */
export const keepItemsNotIn = (namespaces: readonly string[]) => {
  const names = new Set<string | undefined>(namespaces);

  return ([, { metadata }]: Entry<Pick<KubeObject, "metadata">>): boolean =>
    !names.has(metadata.namespace);
};

/** Whether the server has only begun to delete an object: its containers have to end, or somebody to clean up. */
const isBeingDeleted = (answer: unknown) => {
  const {
    deletionTimestamp,
    deletionGracePeriodSeconds = 0,
    finalizers = [],
  } = (answer as Partial<Pick<KubeObject, "metadata">> | undefined)?.metadata ?? {};

  return Boolean(deletionTimestamp) && (deletionGracePeriodSeconds > 0 || finalizers.length > 0);
};

/** In milliseconds. A server remembers the changes of 75 seconds, or longer where there are few. */
const shortList = 15_000;

/** So many of them tell the user what keeps him from removing many items. */
const mostReasons = 5;

/** Whether something failed only because it was no longer wanted. */
export const isAbortedError = (error: unknown): boolean =>
  isAbortError(error) || (isObject(error) && "type" in error && error.type === "aborted");

/** What we need of an observable map. Written so, a store of pods is also a store of objects. */
interface Items<SomeObject> extends Map<string, SomeObject> {
  replace(entries: readonly Entry<SomeObject>[]): unknown;
}

/** The objects of one kind in one cluster, as they were last heard of. They are known by their self links. */
export abstract class BaseKubeObjectStore<SomeObject extends KubeObject = KubeObject> {
  readonly api: KubeApi<SomeObject>;
  readonly itemsState: Items<SomeObject> = observable.map([], { deep: false });
  readonly query: Pick<KubeObjectStoreOptions, "limit" | "fieldSelector" | "labelSelector">;
  isLoading = false;
  isLoaded = false;
  failedLoading = false;
  protected readonly dependencies: KubeObjectStoreDependencies;
  /** What was heard of and is not applied yet. */
  readonly eventsBuffer: { readonly type: KubeWatchEvent["type"]; readonly object: SomeObject }[] =
    observable.array([], { deep: false });
  #loads = 0;
  /** By namespace, how many items come behind those that were listed. */
  readonly #unlisted: Map<string, number> = observable.map();
  /** What was listed and is followed since: namespaces, or the empty text for all of them. */
  readonly #known = observable.set<string>();
  /** The namespace of each list of what is not known. */
  readonly #firstLists = observable.map<object, string>([], { deep: false });
  /** By namespace, the version that its list has begun with. */
  readonly #listedVersions = new Map<string, string | undefined>();
  /** By namespace, the version of the last change that was heard of while it was listed. */
  readonly #heardVersions = new Map<string, string | undefined>();
  readonly #changesSinceList = createChangesSinceList<SomeObject>();
  readonly #itemsById: Items<SomeObject> = observable.map([], { deep: false });

  // Who reads all items would follow each of them by itself, which takes longer than to read them.
  readonly #allItems = new Map<string, SomeObject>();
  readonly #changeOfAny = createAtom("items");

  constructor(
    dependencies: KubeObjectStoreDependencies,
    api: KubeApi<SomeObject>,
    { watchEventsUpdaterDelay = 1_000, ...query }: KubeObjectStoreOptions = {},
  ) {
    this.dependencies = dependencies;
    this.api = api;
    this.query = query;

    makeObservable(this, {
      isLoading: observable,
      isLoaded: observable,
      failedLoading: observable,
      items: computed,
    });

    bindMethods(this);

    observe(this.itemsState, (change) => {
      if (change.type !== "add") {
        this.#itemsById.delete(change.oldValue.getId());
      }

      if (change.type === "delete") {
        this.#allItems.delete(change.name);
      } else {
        this.#itemsById.set(change.newValue.getId(), change.newValue);
        this.#allItems.set(change.name, change.newValue);
      }

      this.#changeOfAny.reportChanged();
    });

    const { setTimer, eventsCleanup } = dependencies;

    // Who shows the items can't follow each change by itself.
    const stop = reaction(() => this.eventsBuffer.length, this.updateFromEventsBuffer, {
      delay: watchEventsUpdaterDelay,
      // As many may have come since as there were the last time.
      equals: () => false,
      ...(setTimer && { scheduler: (update) => setTimer(update, watchEventsUpdaterDelay) }),
    });

    eventsCleanup?.push(stop);
  }

  /** With how many items a list ends. */
  get limit(): number | undefined {
    return this.query.limit;
  }

  /** What lists are sorted by at first. */
  defaultSorting(item: SomeObject): string {
    return item.getName();
  }

  /** The stores whose objects these are made of, if they are not the cluster's own. */
  get madeOf(): readonly BaseKubeObjectStore[] {
    return [];
  }

  /** Whether the user has the right to see any. */
  get mayBeListed(): boolean {
    return this.dependencies.mayList?.(this.api) ?? true;
  }

  /** Those that the user has chosen to see. */
  abstract get contextItems(): readonly SomeObject[];

  abstract getByName(name: string, namespace?: string): SomeObject | undefined;

  abstract subscribe(options?: StoreSubscriptionOptions): Disposer;

  /** What `loadAll` asks for. Nothing when it was aborted. */
  protected abstract loadItems(options: LoadOptions): Promise<Loaded<SomeObject> | undefined>;

  /** What `load` asks for. */
  protected loadItem(params: ResourceDescriptor): Promise<SomeObject | undefined> {
    return this.api.get(params);
  }

  /** Lists one namespace, or all for the empty text. Nothing when it was aborted. */
  protected async listNamespace(
    namespace: string,
    { reqInit, onLoadFailure, rateLimiter = (list) => list }: LoadOptions,
  ): Promise<readonly SomeObject[] | undefined> {
    const { clusterId, logInfo } = this.dependencies;
    const { apiBase } = this.api;

    const list = rateLimiter(async () => {
      if (!this.mayBeListed) {
        throw new Error(`You have no right to list ${this.api.apiResource}`);
      }

      logInfo("Loading items", { namespace, clusterId, apiBase });

      let isBegun = false;
      let unlisted = 0;
      const setUnlisted = () => runInAction(() => this.#unlisted.set(namespace, unlisted));

      const listed = await this.api.chunkedList(
        { namespace, reqInit },
        this.query,
        (items, remaining) => {
          unlisted = remaining;

          if (!isBegun) {
            isBegun = true;
            this.#followWhileListed(namespace, reading);
          }

          // While a list is read anew, users see what was there before.
          if (!this.#isKnown(namespace)) {
            setUnlisted();
            this.#showFirstItems(items);
          }
        },
      );

      if (listed) {
        setUnlisted();
        runInAction(() => {
          if (namespace === "") {
            this.#known.clear();
          }

          this.#known.add(namespace);
        });
      }

      return listed;
    });

    const firstList = {};
    const reading = new AbortController();
    chainSignal(reading, reqInit?.signal ?? undefined);

    if (!this.#isKnown(namespace)) {
      runInAction(() => this.#firstLists.set(firstList, namespace));
    }

    try {
      return await list();
    } catch (cause) {
      if (getErrorStatus(cause) === 403) {
        this.takeRefusal(namespace);
      }

      // Who keeps the store may ask in another way from then on.
      if (reqInit?.signal?.aborted) {
        return undefined;
      }

      onLoadFailure?.(new FailedLoadError(apiBase, namespace, cause));

      throw cause;
    } finally {
      reading.abort();
      runInAction(() => this.#firstLists.delete(firstList));
    }
  }

  /**
   * Hears of the changes since the first page while a list takes long. By its end, the server may have forgotten them,
   * and have told some pages as they were later.
   */
  #followWhileListed(namespace: string, reading: AbortController): void {
    const version = this.api.getResourceVersion(namespace);
    this.#listedVersions.set(namespace, version);
    this.#heardVersions.set(namespace, version);

    const follow = () => {
      this.#goOnFromList(namespace);
      this.api.watch({
        namespace,
        abortController: reading,
        query: this.#selectors,
        callback: (event, error) => {
          if (event) {
            this.#takeEvent(event);
            this.#heardVersions.set(namespace, event.object.metadata.resourceVersion);
          } else if (getErrorStatus(error) !== undefined) {
            // It would begin anew from a later version.
            reading.abort();
          }
        },
      });
    };

    const cancel = this.dependencies.setTimer?.(follow, shortList);
    onAbort(reading.signal, () => cancel?.());
  }

  get #selectors(): Pick<KubeObjectStoreOptions, "fieldSelector" | "labelSelector"> {
    const { fieldSelector, labelSelector } = this.query;

    return { ...(fieldSelector && { fieldSelector }), ...(labelSelector && { labelSelector }) };
  }

  #isKnown(namespace: string): boolean {
    return this.#known.has(namespace) || (this.#known.has("") && !this.#unlisted.get(""));
  }

  /** Learns what is followed from now on. What else was listed gets old. */
  followOnly(parts: readonly string[]): void {
    runInAction(() => {
      // Those that were listed by themselves stay known while the whole cluster is on its way.
      if (!parts.includes("")) {
        this.#known.replace(parts.filter((part) => this.#isKnown(part)));
      }

      for (const namespace of [...this.#unlisted.keys()]) {
        if (!parts.includes(namespace)) {
          this.#unlisted.delete(namespace);
        }
      }
    });
  }

  /** Whether it has all that was asked for. Of more namespaces, the items are on their way also when it is loaded. */
  get isComplete(): boolean {
    return this.isLoaded && this.#firstLists.size === 0;
  }

  /** The same of some namespaces alone, whatever else is on its way for others. */
  isCompleteIn(namespaces: readonly string[]): boolean {
    const awaited = new Set(this.#firstLists.values());
    const isThere = (namespace: string) =>
      this.#known.has(namespace) ||
      this.#known.has("") ||
      (this.isLoaded && !awaited.has(namespace) && !awaited.has(""));

    return namespaces.length > 0 ? namespaces.every(isThere) : this.isComplete;
  }

  /** What is asked for, each by itself, to read some namespaces: the empty text stands for the whole cluster. */
  getReadParts(_namespaces: readonly string[]): readonly string[] {
    return [""];
  }

  /** Learns that the user may not list a namespace, or all of the cluster for the empty text. */
  protected takeRefusal(_namespace: string): void {}

  /** How many items there are besides: they are on their way, or there are too many of them. */
  get unlistedCount(): number {
    return this.#unlisted.get("") ?? sum([...this.#unlisted.values()]);
  }

  /** The same of some namespaces alone, or of the whole cluster where they are listed with it. */
  getUnlistedCountIn(namespaces: readonly string[]): number {
    const parts = new Set(namespaces.map((name) => (this.#known.has(name) ? name : "")));

    return parts.has("")
      ? this.unlistedCount
      : sum([...parts].map((part) => this.#unlisted.get(part) ?? 0));
  }

  /** Learns that items came by themselves, or went, that were not listed. */
  protected countListed(namespace: string, count: number): void {
    const part = this.#unlisted.has("") ? "" : namespace;
    const left = this.#unlisted.get(part) ?? 0;

    if (left > 0) {
      runInAction(() => this.#unlisted.set(part, Math.max(0, left - count)));
    }
  }

  get items(): readonly SomeObject[] {
    this.#changeOfAny.reportObserved();

    return [...this.#allItems.values()];
  }

  getItems(): SomeObject[] {
    return [...this.items];
  }

  /** How many the user has chosen to see. */
  getTotalCount(): number {
    return this.contextItems.length;
  }

  /** Those of one namespace or several. Of none they are all, or with `strict` no item. */
  getAllByNs(namespaces: string | readonly string[], strict = false): SomeObject[] {
    const names = [namespaces].flat();

    if (names.length === 0) {
      return strict ? [] : this.getItems();
    }

    return this.items.filter((item) => names.includes(item.getNs() ?? ""));
  }

  getById(id: string): SomeObject | undefined {
    return this.#itemsById.get(id);
  }

  getByPath(selfLink: string): SomeObject | undefined {
    return this.itemsState.get(selfLink);
  }

  /** `getByLabel({ app: "web" })` or `getByLabel(["app=web"])` */
  getByLabel(labels: Labels | readonly string[]): SomeObject[] {
    const fits = isTextList(labels)
      ? (item: SomeObject) => {
          const own = item.getLabels();

          return labels.every((label) => own.includes(label));
        }
      : byLabels(labels);

    return this.items.filter(fits);
  }

  /** Makes an item that the store does not keep. */
  createItem(params: ResourceDescriptor, data?: object): Promise<SomeObject | undefined> {
    return this.api.create(params, data);
  }

  async create(params: ResourceDescriptor, data?: object): Promise<SomeObject> {
    return this.#keep(await this.createItem(params, data), "Failed to create item from kube");
  }

  /** Takes the operations of a JSON patch unless another strategy is given. */
  async patch(
    item: SomeObject,
    patch: PatchBody,
    strategy: PatchStrategy = "json",
  ): Promise<SomeObject> {
    return this.#keep(
      await this.api.patch(getResourceDescriptor(item), patch, strategy),
      `Failed to patch ${nameWithKind(item)}`,
    );
  }

  async update(item: SomeObject, data: object): Promise<SomeObject> {
    return this.#keep(
      await this.api.update(getResourceDescriptor(item), data),
      `Failed to update ${nameWithKind(item)}`,
    );
  }

  /** The item goes once the watch tells that it is gone, or at once while there is none yet. */
  async remove(item: SomeObject): Promise<void> {
    const answer = await this.api.delete(getResourceDescriptor(item));

    if (!this.isLoading) {
      return;
    }

    if (isBeingDeleted(answer)) {
      this.#keep(this.api.parseResponse(answer) as SomeObject, "Failed to remove item from kube");

      return;
    }

    this.#changesSinceList.remove(item);

    // Its controller may have made another of this name.
    if (this.getByPath(item.selfLink)?.getId() === item.getId()) {
      runInAction(() => this.itemsState.delete(item.selfLink));
    }
  }

  async removeItems(items: readonly SomeObject[]): Promise<void> {
    const outcomes = await Promise.allSettled(items.map(this.remove));
    const failures = outcomes.flatMap((outcome) =>
      outcome.status === "rejected" && !isGone(outcome.reason) ? [outcome.reason as unknown] : [],
    );

    if (failures.length > 0) {
      const reasons = [...new Set(failures.map(formatUnknownError))];
      const shown = reasons.slice(0, mostReasons);
      const rest = reasons.length - shown.length;

      throw new Error(
        [
          items.length > 1 ? `${failures.length} of ${items.length} are still there:` : "",
          ...shown,
          rest > 0 ? `and ${rest} more` : "",
        ]
          .filter(Boolean)
          .join("\n"),
        { cause: failures[0] },
      );
    }
  }

  /** The item, which is fetched first where it is not there. */
  async load(params: ResourceDescriptor): Promise<SomeObject> {
    return this.#keep(
      this.getByName(params.name, params.namespace) ?? (await this.loadItem(params)),
      "Failed to load item from kube",
    );
  }

  /** The item of a self link. */
  async loadFromPath(path: string): Promise<SomeObject> {
    const { name, namespace } = parseKubeApi(path) ?? {};

    return this.load({ name: expectDefined(name, `"${path}" names no object`), namespace });
  }

  /** Lists the items. Gives nothing when that failed or was aborted. */
  async loadAll(options: LoadOptions = {}): Promise<SomeObject[] | undefined> {
    const { logDebug, logInfo, logWarning, clusterId } = this.dependencies;
    const signal = options.reqInit?.signal;
    const about = (phrase: string) => `${phrase} "${this.api.apiBase}" clusterId="${clusterId}"`;

    if (signal?.aborted) {
      logWarning(about("loadAll cannot start, already aborted"));

      return undefined;
    }

    // What was heard before the list is read must not overwrite it afterwards.
    this.updateFromEventsBuffer();
    this.#countLoads(1);
    logDebug(about("loadAll start"));

    try {
      const loaded = await this.loadItems(options);

      if (loaded) {
        this.takeOver(loaded);
      }

      if (signal?.aborted) {
        logInfo(about("loadAll aborted"));
      } else {
        logDebug(`${about("loadAll succeeded")} count=${loaded?.items.length ?? 0}`);
      }

      return this.getItems();
    } catch (error) {
      logInfo(about("loadAll failed"), error);

      runInAction(() => {
        this.resetOnError(error);
        this.failedLoading = true;
      });

      return undefined;
    } finally {
      this.#countLoads(-1);
    }
  }

  /** Loads them unless that is under way, or was done and is not to be done by `force`. */
  async reloadAll({
    force = false,
    ...options
  }: LoadOptions & { readonly force?: boolean } = {}): Promise<SomeObject[] | undefined> {
    return this.isLoading || (this.isLoaded && !force) ? undefined : this.loadAll(options);
  }

  #countLoads(change: number): void {
    this.#loads += change;

    if (this.#loads === 0) {
      this.#changesSinceList.clear();
    }

    runInAction(() => {
      this.isLoading = this.#loads > 0;
    });
  }

  reset(): void {
    this.#empty();
  }

  #empty(): void {
    runInAction(() => {
      this.#unlisted.clear();
      this.#known.clear();
      this.eventsBuffer.splice(0);
      this.itemsState.clear();
      this.isLoaded = false;
      this.isLoading = false;
      this.failedLoading = false;
      // What was computed for somebody who doesn't follow it would stay in memory until it is read again.
      this.getItems();
      this.getTotalCount();
    });
  }

  /** The beginning of a list is of no use by itself. What was loaded before stays. */
  resetOnError(error: unknown): void {
    if (error && !this.isLoaded) {
      this.#empty();
    }
  }

  /** Others may have listed the same meanwhile, and what they heard of is new to this store. */
  #goOnFromList(namespace: string): void {
    const version = this.#heardVersions.get(namespace);

    if (version) {
      this.api.setResourceVersion(namespace, version);
    }
  }

  /** Follows the changes of a namespace that was listed before. */
  watchNamespace({
    namespace,
    abortController,
    opts = {},
    fallback = noop,
  }: WatchParameters): void {
    const { logInfo, logError, clusterId } = this.dependencies;
    const { apiBase } = this.api;
    const { signal } = abortController;
    const context = { namespace, clusterId, apiBase };
    this.#goOnFromList(namespace);

    if (!this.api.getResourceVersion(namespace)) {
      logError("not watching namespace due to missing resource version", context);

      return;
    }

    const relist = async () => {
      let hasFailed = false;

      const items = await this.loadAll({
        namespaces: [namespace],
        reqInit: { signal },
        onLoadFailure: (error) => {
          hasFailed = true;

          if (!signal.aborted) {
            opts.onLoadFailure?.(error);
          }
        },
      });

      if (!items || hasFailed || signal.aborted) {
        throw new Error(`Failed to re-list ${apiBase}`);
      }

      this.#goOnFromList(namespace);

      // Where little changes, it would be long until the watch has something to tell.
      opts.onLoadSuccess?.();
    };

    logInfo("watchNamespace starting", context);

    this.api.watch({
      namespace,
      abortController,
      query: this.#selectors,
      relist,
      callback: (event, error) => {
        if (!this.isLoaded || (!event && isAbortedError(error))) {
          return;
        }

        if (event) {
          opts.onLoadSuccess?.();
          this.#takeEvent(event);

          return;
        }

        const status = getErrorStatus(error);

        if (status !== 410) {
          opts.onLoadFailure?.(error);
        }

        if (status === 401 || status === 404) {
          fallback();
        }
      },
    });
  }

  /**
   * Makes the item at once, since it may keep little of what the server tells. The rest of a thousand large reports
   * would stay until all changes are applied.
   */
  #takeEvent(event: KubeWatchEvent): void {
    try {
      const { objectConstructor } = this.api;
      const object = readKubeObject(objectConstructor, event.object, this.dependencies.logWarning);
      runInAction(() => this.eventsBuffer.push({ type: event.type, object }));
    } catch (error) {
      this.dependencies.logError("[KUBE-STORE]: failed to handle event from watch buffer", {
        error,
        event,
      });
    }
  }

  /** Applies all changes that were heard of, as one. */
  updateFromEventsBuffer(): void {
    runInAction(() => {
      for (const { type, object } of this.eventsBuffer.splice(0)) {
        if (type !== "ADDED" && !this.itemsState.has(object.selfLink)) {
          this.countListed(object.getNs() ?? "", 1);
        }

        if (type === "DELETED") {
          this.itemsState.delete(object.selfLink);

          if (this.isLoading) {
            this.#changesSinceList.remove(object);
          }
        } else {
          this.#take(object);
        }
      }
    });
  }

  /** Of a long list, users see the beginning while the rest is on its way. */
  #showFirstItems(items: readonly SomeObject[]): void {
    runInAction(() => {
      for (const item of this.#changesSinceList.apply(items)) {
        this.itemsState.set(item.selfLink, item);
      }
    });
  }

  protected takeOver({ items, isKept }: Loaded<SomeObject>): void {
    const isNewer = (item: SomeObject) =>
      this.#changesSinceList.isNewerThan(
        this.#listedVersions.get(item.getNs() ?? "") ?? this.#listedVersions.get(""),
        item,
      );

    runInAction(() => {
      this.itemsState.replace([
        ...[...this.#allItems].filter((entry) => isKept(entry) || isNewer(entry[1])),
        ...this.#changesSinceList
          .apply(items)
          .map((item) => [item.selfLink, this.#keepIfUnchanged(item)] as const),
      ]);
      this.isLoaded = true;
      this.failedLoading = false;
    });
  }

  /** Who shows an object has nothing to do while it stays the same. */
  #keepIfUnchanged(item: SomeObject): SomeObject {
    const current = this.itemsState.get(item.selfLink);
    const version = item.getResourceVersion();

    return current && version && current.getResourceVersion() === version ? current : item;
  }

  /** Answers and changes take different ways, so either may come after what is newer. */
  #getLatest(item: SomeObject): SomeObject {
    const current = this.itemsState.get(item.selfLink);
    const version = Number(item.getResourceVersion());

    return current && version && Number(current.getResourceVersion()) >= version ? current : item;
  }

  #keep(item: SomeObject | undefined, complaint: string): SomeObject {
    const kept = expectDefined(item, complaint) as SomeObject;
    runInAction(() => this.#take(kept));

    return kept;
  }

  #take(item: SomeObject): void {
    const latest = this.#getLatest(item);
    this.itemsState.set(item.selfLink, latest);

    if (this.isLoading) {
      this.#changesSinceList.keep(latest);
    }
  }
}

const isTextList = (labels: Labels | readonly string[]): labels is readonly string[] =>
  Array.isArray(labels);

const nameWithKind = (item: KubeObject) =>
  `${item.getScopedName()} of ${item.kind} ${item.apiVersion}`;
