import { type CompositeKey, CompositeMap, keyBeginsWith } from "./composite-map.ts";

type Entry<Value> = {
  readonly key: CompositeKey;
  value: Value;
  newer: Entry<Value> | undefined;
  older: Entry<Value> | undefined;
};

/** A `CompositeMap` that keeps at most `maximum` entries and drops the one that was used longest ago. */
export class LruCompositeMap<Value> {
  readonly #maximum: number;
  readonly #onEvict: (value: Value, key: CompositeKey) => void;
  readonly #entries = new CompositeMap<Entry<Value>>();
  #newest: Entry<Value> | undefined;
  #oldest: Entry<Value> | undefined;
  #count = 0;

  constructor(
    maximum: number,
    { onEvict = () => {} }: { onEvict?: (value: Value, key: CompositeKey) => void } = {},
  ) {
    this.#maximum = maximum;
    this.#onEvict = onEvict;
  }

  get(key: CompositeKey): Value | undefined {
    const entry = this.#entries.get(key);

    if (entry) {
      this.#unlink(entry);
      this.#linkAsNewest(entry);
    }

    return entry?.value;
  }

  has(key: CompositeKey): boolean {
    return this.#entries.has(key);
  }

  set(key: CompositeKey, value: Value): this {
    const existing = this.#entries.get(key);

    if (existing) {
      existing.value = value;
      this.#unlink(existing);
      this.#linkAsNewest(existing);

      return this;
    }

    const entry = { key, value, newer: undefined, older: undefined };
    this.#entries.set(key, entry);
    this.#linkAsNewest(entry);
    this.#count++;

    if (this.#count > this.#maximum && this.#oldest) {
      const evicted = this.#oldest;
      this.#unlink(evicted);
      this.#entries.delete(evicted.key);
      this.#count--;
      this.#onEvict(evicted.value, evicted.key);
    }

    return this;
  }

  deleteByPrefix(prefix: CompositeKey): boolean {
    if (!Array.isArray(prefix) || prefix.length === 0) {
      return false;
    }

    // Entries under objects can't be listed in the map, but each has its place in the order of use.
    for (let entry = this.#newest; entry; entry = entry.older) {
      if (keyBeginsWith(entry.key, prefix)) {
        this.#unlink(entry);
        this.#count--;
      }
    }

    return this.#entries.deleteByPrefix(prefix);
  }

  *entries(): IterableIterator<[CompositeKey, Value]> {
    for (const [key, entry] of this.#entries.entries()) {
      yield [key, entry.value];
    }
  }

  keys(): IterableIterator<CompositeKey> {
    return this.#entries.keys();
  }

  *values(): IterableIterator<Value> {
    for (const entry of this.#entries.values()) {
      yield entry.value;
    }
  }

  clear(): void {
    this.#entries.clear();
    this.#newest = undefined;
    this.#oldest = undefined;
    this.#count = 0;
  }

  #linkAsNewest(entry: Entry<Value>) {
    entry.newer = undefined;
    entry.older = this.#newest;

    if (this.#newest) {
      this.#newest.newer = entry;
    }

    this.#newest = entry;
    this.#oldest ??= entry;
  }

  #unlink(entry: Entry<Value>) {
    if (entry.newer) {
      entry.newer.older = entry.older;
    } else {
      this.#newest = entry.older;
    }

    if (entry.older) {
      entry.older.newer = entry.newer;
    } else {
      this.#oldest = entry.newer;
    }
  }
}
