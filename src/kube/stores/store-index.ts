import { type ObservableMap, observable, observe, runInAction } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";

/**
 * Finds the items of a store by something they have in common, without a look at the others. Who reads it
 * hears only of changes of what was found:
 *
 *     const getPodsByNode = createStoreIndex((pod: Pod) => [pod.getNodeName()]);
 *     getPodsByNode(podStore, "worker-1");
 */
export const createStoreIndex = <Item extends KubeObject>(
  getKeys: (item: Item) => readonly (string | undefined)[],
) => {
  const finders = new WeakMap<BaseKubeObjectStore<Item>, (key: string) => readonly Item[]>();

  return (store: BaseKubeObjectStore<Item>, key: string): readonly Item[] =>
    getOrInsertWith(finders, store, () => followItems(store.itemsState, getKeys))(key);
};

const followItems = <Item>(
  items: Map<string, Item>,
  readKeys: (item: Item) => readonly (string | undefined)[],
) => {
  const getKeysOfReadable = tolerate(readKeys);
  // One that can't be read is found by nothing.
  const getKeys = (item: Item) => getKeysOfReadable(item) ?? [];
  const found = observable.map<string, ObservableMap<string, Item>>([], { deep: false });

  const add = (path: string, item: Item) => {
    for (const key of getKeys(item)) {
      if (key) {
        getOrInsertWith(found, key, () => observable.map([], { deep: false })).set(path, item);
      }
    }
  };

  const remove = (path: string, item: Item, successor?: Item) => {
    const stayingUnder = new Set(successor && getKeys(successor));

    for (const key of getKeys(item)) {
      const alike = found.get(key ?? "");

      if (alike && !stayingUnder.has(key)) {
        alike.delete(path);

        if (alike.size === 0) {
          found.delete(key ?? "");
        }
      }
    }
  };

  runInAction(() => {
    for (const [path, item] of items) {
      add(path, item);
    }
  });

  observe(items, (change) => {
    if (change.type !== "add") {
      const successor = change.type === "update" ? change.newValue : undefined;
      remove(change.name, change.oldValue, successor);
    }

    if (change.type !== "delete") {
      add(change.name, change.newValue);
    }
  });

  return (key: string): readonly Item[] => [...(found.get(key)?.values() ?? [])];
};

type Find = <Item extends KubeObject>(
  store: BaseKubeObjectStore<Item>,
  key: string,
) => readonly Item[];

/** The items that an object owns. Nothing but its uid counts. */
export const getItemsByOwnerId = createStoreIndex((item: KubeObject) =>
  item.getOwnerRefs().map(({ uid }) => uid),
) as Find;

export const getItemsByNamespace = createStoreIndex((item: KubeObject) => [item.getNs()]) as Find;
