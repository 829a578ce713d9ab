export type Metadata = {
  readonly name: string;
  readonly namespace?: string;
  readonly uid: string;
  readonly resourceVersion: string;
  readonly creationTimestamp: string;
  readonly generation?: number;
  readonly deletionTimestamp?: string;
  readonly deletionGracePeriodSeconds?: number;
  readonly labels?: Readonly<Record<string, string>>;
  readonly annotations?: Readonly<Record<string, string>>;
  readonly finalizers?: readonly string[];
  readonly ownerReferences?: readonly {
    readonly apiVersion: string;
    readonly kind: string;
    readonly name: string;
    readonly uid: string;
    readonly controller?: boolean;
    readonly blockOwnerDeletion?: boolean;
  }[];
};

/** An object without its kind and version, which depend on the path it is asked for by. Never changed. */
export type StoredObject = {
  readonly metadata: Metadata;
  // biome-ignore lint/suspicious/noExplicitAny: objects are as different as their kinds
  readonly [key: string]: any;
};

export type Change = {
  readonly type: "ADDED" | "MODIFIED" | "DELETED";
  readonly collection: string;
  readonly object: StoredObject;
  readonly previous?: StoredObject;
  readonly version: number;
};

type Collection = {
  readonly objects: Map<string, StoredObject>;
  /** The objects in the order of their keys, until one comes or goes. */
  sorted?: readonly StoredObject[] | undefined;
  readonly changes: Change[];
  readonly watchers: Set<(change: Change) => void>;
  /** The newest version whose change is no longer known. */
  forgotten: number;
};

// A few minutes of a busy cluster.
const rememberedChanges = 20_000;

const getKey = (namespace: string | undefined, name: string) => `${namespace ?? ""}/${name}`;

/** All objects of a cluster, and what changed lately. */
export const createStore = () => {
  const collections = new Map<string, Collection>();
  const listeners = new Set<(change: Change) => void>();
  let version = 1;

  const getCollection = (name: string) =>
    collections.getOrInsertComputed(name, () => ({
      objects: new Map(),
      changes: [],
      watchers: new Set(),
      forgotten: 0,
    }));

  const tell = (change: Change) => {
    const collection = getCollection(change.collection);
    collection.changes.push(change);

    if (collection.changes.length > 2 * rememberedChanges) {
      collection.forgotten = collection.changes.splice(0, rememberedChanges).at(-1)?.version ?? 0;
    }

    for (const watcher of collection.watchers) {
      watcher(change);
    }

    for (const listener of listeners) {
      listener(change);
    }
  };

  return {
    getVersion: () => version,
    get: (collection: string, namespace: string | undefined, name: string) =>
      collections.get(collection)?.objects.get(getKey(namespace, name)),
    list: (name: string, namespace?: string): readonly StoredObject[] => {
      const collection = getCollection(name);
      collection.sorted ??= [...collection.objects]
        .sort(([one], [other]) => (one < other ? -1 : 1))
        .map(([, object]) => object);

      return namespace
        ? collection.sorted.filter(({ metadata }) => metadata.namespace === namespace)
        : collection.sorted;
    },
    /** Adds an object, or puts it in the place of the one that has its name. */
    write: (name: string, object: StoredObject): StoredObject => {
      const collection = getCollection(name);
      const key = getKey(object.metadata.namespace, object.metadata.name);
      const previous = collection.objects.get(key);
      version += 1;
      const stored = {
        ...object,
        metadata: { ...object.metadata, resourceVersion: String(version) },
      };
      collection.objects.set(key, stored);
      collection.sorted = undefined;
      tell({
        type: previous ? "MODIFIED" : "ADDED",
        collection: name,
        object: stored,
        ...(previous && { previous }),
        version,
      });

      return stored;
    },
    remove: (name: string, { metadata }: StoredObject) => {
      const collection = getCollection(name);
      const key = getKey(metadata.namespace, metadata.name);
      const previous = collection.objects.get(key);

      if (previous) {
        version += 1;
        collection.objects.delete(key);
        collection.sorted = undefined;
        tell({
          type: "DELETED",
          collection: name,
          object: {
            ...previous,
            metadata: { ...previous.metadata, resourceVersion: String(version) },
          },
          previous,
          version,
        });
      }
    },
    /** All changes after a version, now and later. Undefined where they are no longer known. */
    watch: (name: string, since: number, watcher: (change: Change) => void) => {
      const collection = getCollection(name);

      if (since < collection.forgotten) {
        return undefined;
      }

      const first = collection.changes.findLastIndex((change) => change.version <= since) + 1;
      collection.changes.slice(first).forEach(watcher);
      collection.watchers.add(watcher);

      return () => {
        collection.watchers.delete(watcher);
      };
    },
    /** Hears of every change to any object. */
    onChange: (listener: (change: Change) => void) => {
      listeners.add(listener);
    },
    getCollectionNames: () => [...collections.keys()],
  };
};

export type Store = ReturnType<typeof createStore>;
