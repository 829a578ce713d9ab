import { runInAction } from "mobx";

/** What most functions here need of a map. Weak maps have it, too. */
type AnyMap<Key, Value> = {
  readonly has: (key: Key) => boolean;
  readonly get: (key: Key) => Value | undefined;
  readonly set: (key: Key, value: Value) => unknown;
};

/** The value of a key, which is made first where there is none: `getOrInsertWith(cache, url, connect)` */
export const getOrInsertWith = <Key, Value>(
  map: AnyMap<Key, Value>,
  key: NoInfer<Key>,
  makeValue: () => NoInfer<Value>,
): Value => {
  if (!map.has(key)) {
    map.set(key, makeValue());
  }

  return map.get(key) as Value;
};

/** The value of a key, which is the given one where there was none: `getOrInsert(byNode, node, []).push(pod)` */
export const getOrInsert = <Key, Value>(
  map: AnyMap<Key, Value>,
  key: NoInfer<Key>,
  value: NoInfer<Value>,
): Value => getOrInsertWith(map, key, () => value);

/** Callers that ask for a missing key at the same time each make a value. The last one stays. */
export const getOrInsertWithAsync = async <Key, Value>(
  map: AnyMap<Key, Value>,
  key: NoInfer<Key>,
  makeValue: (key: Key) => Promise<NoInfer<Value>>,
): Promise<Value> => {
  if (!map.has(key)) {
    const value = await makeValue(key);
    runInAction(() => map.set(key, value));
  }

  return map.get(key) as Value;
};

export const getOrInsertMap = <Key, InnerKey, Value>(
  map: AnyMap<Key, Map<InnerKey, Value>>,
  key: NoInfer<Key>,
): Map<InnerKey, Value> => getOrInsertWith(map, key, () => new Map());

export const getOrInsertSet = <Key, Member>(
  map: AnyMap<Key, Set<Member>>,
  key: NoInfer<Key>,
): Set<Member> => getOrInsertWith(map, key, () => new Set());

export const getOrInsertSetFor =
  <Key, Member>(map: AnyMap<Key, Set<Member>>) =>
  (key: Key): Set<Member> =>
    getOrInsertSet(map, key);

/** Stores the value and gives it back. */
export const put = <Key, Value extends Stored, Stored>(
  map: AnyMap<Key, Stored>,
  key: NoInfer<Key>,
  value: Value,
): Value => {
  map.set(key, value);

  return value;
};

/** Stores the value and gives what the map made of it: observable maps convert what they hold. */
export const setAndGet = <Key, Value>(
  map: AnyMap<Key, Value>,
  key: NoInfer<Key>,
  value: NoInfer<Value>,
): Value => {
  map.set(key, value);

  return map.get(key) as Value;
};

const readable = (key: unknown): string => {
  try {
    return JSON.stringify(key) ?? String(key);
  } catch {
    return String(key);
  }
};

/** Throws where the key is there already. */
export const strictSet = <Key, Value>(
  map: Map<Key, Value>,
  key: NoInfer<Key>,
  value: NoInfer<Value>,
): Map<Key, Value> => {
  if (map.has(key)) {
    throw new TypeError(`Map already contains key: ${readable(key)}`);
  }

  return map.set(key, value);
};

/** Throws where the key is missing. */
export const strictGet = <Key, Value>(map: AnyMap<Key, Value>, key: NoInfer<Key>): Value => {
  if (!map.has(key)) {
    throw new TypeError(`Map does not contains key: ${readable(key)}`);
  }

  return map.get(key) as Value;
};

/** Removes the key and gives the value it had. */
export const take = <Key, Value>(map: Map<Key, Value>, key: NoInfer<Key>): Value | undefined => {
  const value = map.get(key);
  map.delete(key);

  return value;
};

/** Gives each pair and removes it once the caller asks for the next one. */
export function* takeAll<Key, Value>(map: Map<Key, Value>): Iterable<[Key, Value]> {
  for (const pair of map) {
    yield pair;
    map.delete(pair[0]);
  }
}
