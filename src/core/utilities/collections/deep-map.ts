type Keys<Key> = readonly [Key, ...Key[]];

/**
 * A map whose keys are lists, kept as maps within maps. So `has(["a"])` holds once `["a", "b"]` is
 * set, and `keys`, `values` and `entries` tell of the first level only.
 */
export class DeepMap<Key, Value> {
  readonly #level = new Map<Key, Value | Nested<Key, Value>>();

  constructor(entries: Iterable<readonly [Keys<Key>, Value]> = []) {
    for (const [keys, value] of entries) {
      this.set(keys, value);
    }
  }

  /** The value of a shorter list of the same keys gives way, as do those of longer ones. */
  set([key, ...rest]: Keys<Key>, value: Value): void {
    if (!isFilled(rest)) {
      this.#level.set(key, value);
      return;
    }

    const existing = this.#level.get(key);
    const nested = existing instanceof Nested ? existing : new Nested<Key, Value>();

    nested.set(rest, value);
    this.#level.set(key, nested);
  }

  get([key, ...rest]: Keys<Key>): Value | undefined {
    const found = this.#level.get(key);

    if (found instanceof Nested) {
      return isFilled(rest) ? found.get(rest) : undefined;
    }

    return isFilled(rest) ? undefined : found;
  }

  has([key, ...rest]: Keys<Key>): boolean {
    const found = this.#level.get(key);

    return isFilled(rest) ? found instanceof Nested && found.has(rest) : this.#level.has(key);
  }

  keys(): MapIterator<Key> {
    return this.#level.keys();
  }

  values(): MapIterator<Value | DeepMap<Key, Value>> {
    return this.#level.values();
  }

  entries(): MapIterator<[Key, Value | DeepMap<Key, Value>]> {
    return this.#level.entries();
  }

  clear(): void {
    this.#level.clear();
  }
}

/** A type of its own, so that a map put in as a value is not taken for a level. */
class Nested<Key, Value> extends DeepMap<Key, Value> {}

const isFilled = <Key>(keys: readonly Key[]): keys is Keys<Key> => keys.length > 0;
