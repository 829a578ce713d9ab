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

type Part = {
  readonly objects: Map<string, StoredObject>;
  /** The objects in the order of their names, until one changes. */
  sorted?: readonly StoredObject[] | undefined;
};

type Collection = {
  /** By namespace. What has none lies in "". */
  readonly parts: Map<string, Part>;
  readonly changes: Change[];
  readonly watchers: Set<(change: Change) => void>;
  /** The newest version whose change is no longer known. */
  forgotten: number;
};

// A few minutes of a busy cluster.
const rememberedChanges = 20_000;

const sortByKey = <T>(entries: Iterable<readonly [string, T]>) =>
  [...entries].sort(([one], [other]) => (one < other ? -1 : 1)).map(([, value]) => value);

const sortPart = (part: Part) => {
  part.sorted ??= sortByKey(part.objects);

  return part.sorted;
};

/** All objects of a cluster, and what changed lately. */
export const createStore = () => {
  const collections = new Map<string, Collection>();
  const listeners = new Set<(change: Change) => void>();
  let version = 1;

  const getCollection = (name: string) =>
    collections.getOrInsertComputed(name, () => ({
      parts: new Map(),
      changes: [],
      watchers: new Set(),
      forgotten: 0,
    }));

  const getPart = (name: string, namespace = "") =>
    getCollection(name).parts.getOrInsertComputed(namespace, () => ({ objects: new Map() }));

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
      collections
        .get(collection)
        ?.parts.get(namespace ?? "")
        ?.objects.get(name),
    list: (name: string, namespace?: string): readonly StoredObject[] => {
      const { parts } = getCollection(name);
      const part = parts.get(namespace ?? "");

      return namespace ? (part ? sortPart(part) : []) : sortByKey(parts).flatMap(sortPart);
    },
    /** Adds an object, or puts it in the place of the one that has its name. */
    write: (name: string, object: StoredObject): StoredObject => {
      const part = getPart(name, object.metadata.namespace);
      const previous = part.objects.get(object.metadata.name);
      version += 1;
      const stored = {
        ...object,
        metadata: { ...object.metadata, resourceVersion: String(version) },
      };
      part.objects.set(object.metadata.name, stored);
      part.sorted = undefined;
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
      const part = getPart(name, metadata.namespace);
      const previous = part.objects.get(metadata.name);

      if (previous) {
        version += 1;
        part.objects.delete(metadata.name);
        part.sorted = undefined;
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
