/** A key made of one or more parts. Objects are compared by identity, everything else by value. */
export type CompositeKey = readonly unknown[];

/**
 * One level of the tree. The same part can be a leaf and a child at once: with ["a"] and ["a",
 * "b"] stored, the root has "a" among its leaves and also a child "a" that has the leaf "b".
 */
type Node<Value> = {
  readonly strongLeaves: Map<unknown, Value>;
  readonly weakLeaves: WeakMap<object, Value>;
  readonly strongChildren: Map<unknown, Node<Value>>;
  readonly weakChildren: WeakMap<object, Node<Value>>;
  // A weak map can't tell whether it is empty, so a node that ever held a weak part is never pruned.
  hasWeakEntries: boolean;
};

/**
 * What `Map` and `WeakMap` have in common, so that the code that walks the tree need not tell them
 * apart.
 */
type MapLike<Value> = {
  get(part: unknown): Value | undefined;
  has(part: unknown): boolean;
  set(part: unknown, value: Value): unknown;
  delete(part: unknown): boolean;
};

const createNode = <Value>(): Node<Value> => ({
  strongLeaves: new Map(),
  weakLeaves: new WeakMap(),
  strongChildren: new Map(),
  weakChildren: new WeakMap(),
  hasWeakEntries: false,
});

/**
 * Functions are held weakly too. `null` has to be excluded by hand, as its `typeof` is "object"
 * but a `WeakMap` refuses it as a key.
 */
const isWeak = (part: unknown): part is object =>
  (typeof part === "object" && part !== null) || typeof part === "function";

const leavesFor = <Value>(node: Node<Value>, part: unknown) =>
  (isWeak(part) ? node.weakLeaves : node.strongLeaves) as MapLike<Value>;

const childrenFor = <Value>(node: Node<Value>, part: unknown) =>
  (isWeak(part) ? node.weakChildren : node.strongChildren) as MapLike<Node<Value>>;

const isPrunable = (node: Node<unknown>) =>
  !node.hasWeakEntries && node.strongLeaves.size === 0 && node.strongChildren.size === 0;

/**
 * A string has a length and indexes as well, so without this check "ab" would be stored like ["a",
 * "b"].
 */
const assertIsArray = (key: unknown) => {
  if (!Array.isArray(key)) {
    throw new TypeError("Expected key to be an array");
  }
};

/**
 * A map with keys of several parts, kept as a tree with one level a part. Parts that are objects are
 * held weakly, so what is stored under an object goes with it; such entries can't be listed.
 */
export class CompositeMap<Value> {
  #root = createNode<Value>();

  constructor(entries: Iterable<readonly [CompositeKey, Value]> = []) {
    for (const [key, value] of entries) {
      this.set(key, value);
    }
  }

  set(key: CompositeKey, value: Value): this {
    assertIsArray(key);

    // Values sit in the leaves of a node under a last part, so an empty key has no place to go.
    if (key.length === 0) {
      throw new TypeError("Keys must be at least length 1");
    }

    let node = this.#root;

    // Walks all parts but the last and creates the nodes that are missing. For ["a", "b", "c"] it
    // ends at the node of "b", where "c" becomes a leaf.
    for (let index = 0; index < key.length - 1; index++) {
      const part = key[index];
      const children = childrenFor(node, part);
      let child = children.get(part);

      if (!child) {
        child = createNode();
        children.set(part, child);
        // Setting this on creation is enough, since the flag is never reset.
        node.hasWeakEntries ||= isWeak(part);
      }

      node = child;
    }

    const last = key[key.length - 1];
    leavesFor(node, last).set(last, value);
    node.hasWeakEntries ||= isWeak(last);

    return this;
  }

  /**
   * Gives undefined for a missing key and for a stored undefined alike; `has` tells them apart.
   */
  get(key: CompositeKey): Value | undefined {
    return this.#leavesOf(key)?.get(key[key.length - 1]);
  }

  has(key: CompositeKey): boolean {
    return this.#leavesOf(key)?.has(key[key.length - 1]) ?? false;
  }

  /**
   * Removes this one entry; longer keys that begin with it stay.
   */
  delete(key: CompositeKey): boolean {
    return this.#remove(key, (node, last) => leavesFor(node, last).delete(last));
  }

  /** Removes every entry whose key begins with the prefix, and tells the values that can be listed. */
  deleteByPrefix(prefix: CompositeKey, onDelete: (value: Value) => void = () => {}): boolean {
    return this.#remove(prefix, (node, last) => {
      const leaves = leavesFor(node, last);
      const children = childrenFor(node, last);
      const child = children.get(last);
      const hadLeaf = leaves.has(last);

      // The entry of the prefix itself is told first, even when its last part is an object,
      // because it is looked up directly and not listed.
      if (hadLeaf) {
        onDelete(leaves.get(last) as Value);
        leaves.delete(last);
      }

      // What is below an object can't be listed.
      if (child && !isWeak(last)) {
        for (const [, value] of listEntries(child, [])) {
          onDelete(value);
        }
      }

      // Drops the whole branch at once, including entries that could not be told.
      children.delete(last);

      return hadLeaf || child !== undefined;
    });
  }

  entries(): IterableIterator<[CompositeKey, Value]> {
    return listEntries(this.#root, []);
  }

  *keys(): IterableIterator<CompositeKey> {
    for (const [key] of this.entries()) {
      yield key;
    }
  }

  *values(): IterableIterator<Value> {
    for (const [, value] of this.entries()) {
      yield value;
    }
  }

  clear(): void {
    this.#root = createNode();
  }

  /**
   * Finds the map that would hold the last part, without checking that the part is in it. Gives
   * undefined when the path breaks off earlier or the key is empty.
   */
  #leavesOf(key: CompositeKey): MapLike<Value> | undefined {
    assertIsArray(key);

    if (key.length === 0) {
      return undefined;
    }

    let node: Node<Value> | undefined = this.#root;

    for (let index = 0; node && index < key.length - 1; index++) {
      node = childrenFor(node, key[index]).get(key[index]);
    }

    return node && leavesFor(node, key[key.length - 1]);
  }

  /**
   * Unlike reading and setting, this gives false for a key that is no array. An empty prefix
   * removes nothing either; `clear` is there for that.
   */
  #remove(key: CompositeKey, removeLast: (node: Node<Value>, last: unknown) => boolean): boolean {
    if (!Array.isArray(key) || key.length === 0) {
      return false;
    }

    const removeBelow = (node: Node<Value>, depth: number): boolean => {
      const part = key[depth];

      if (depth === key.length - 1) {
        return removeLast(node, part);
      }

      const children = childrenFor(node, part);
      const child = children.get(part);
      const wasRemoved = child !== undefined && removeBelow(child, depth + 1);

      // Prunes on the way back up. If ["a", "b", "c"] was the only entry, the node of "b" is empty
      // and goes, then that of "a"; the root itself stays.
      if (wasRemoved && isPrunable(child)) {
        children.delete(part);
      }

      return wasRemoved;
    };

    return removeBelow(this.#root, 0);
  }
}

/**
 * Lists the leaves of a node before anything deeper, so the order is not simply that of insertion:
 * ["c"] comes before ["a", "b"] even if it was set later.
 */
function* listEntries<Value>(
  node: Node<Value>,
  path: CompositeKey,
): IterableIterator<[CompositeKey, Value]> {
  for (const [part, value] of node.strongLeaves) {
    yield [[...path, part], value];
  }

  for (const [part, child] of node.strongChildren) {
    yield* listEntries(child, [...path, part]);
  }
}

/**
 * `===` takes 0 and -0 for equal and `Object.is` matches NaN with itself, which together is how a
 * `Map` compares its keys. An empty prefix matches every key.
 */
export const keyBeginsWith = (key: CompositeKey, prefix: CompositeKey): boolean =>
  prefix.length <= key.length &&
  prefix.every((part, index) => part === key[index] || Object.is(part, key[index]));
