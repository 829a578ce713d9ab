/*
 * Finds entries through a composite map and records their use through the insertion order of a
 * set. Both hold the same entry objects, so whatever adds or removes an entry must change both.
 * Reading or writing a value moves its entry to the end of the set, which leaves the next one to
 * drop at the front.
 */
import { type CompositeKey, CompositeMap, keyBeginsWith } from "./composite-map.ts";

type Entry<Value> = { readonly key: CompositeKey; value: Value };

/** A `CompositeMap` that keeps at most `maximum` entries and drops the one that was used longest ago. */
export class LruCompositeMap<Value> {
  readonly #maximum: number;
  readonly #onEvict: (value: Value, key: CompositeKey) => void;
  readonly #entries = new CompositeMap<Entry<Value>>();
  /** In the order in which they were used last. */
  readonly #order = new Set<Entry<Value>>();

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
      this.#order.delete(entry);
      this.#order.add(entry);
    }

    return entry?.value;
  }

  /**
   * Doesn't count as a use, so the order stays as it is.
   */
  has(key: CompositeKey): boolean {
    return this.#entries.has(key);
  }

  set(key: CompositeKey, value: Value): this {
    // Reuses the entry of a known key. A new object would leave the old one in the order, counted
    // twice.
    const entry = this.#entries.get(key) ?? { key, value };
    entry.value = value;
    this.#entries.set(key, entry);
    this.#order.delete(entry);
    this.#order.add(entry);

    const [oldest] = this.#order;

    // With a maximum of 2, setting a and b, getting a, then setting c drops b. One removal is
    // enough, as each call adds at most one entry.
    if (this.#order.size > this.#maximum && oldest) {
      this.#order.delete(oldest);
      this.#entries.delete(oldest.key);
      this.#onEvict(oldest.value, oldest.key);
    }

    return this;
  }

  deleteByPrefix(prefix: CompositeKey): boolean {
    // An empty prefix removes nothing here; `clear` empties the map. Neither method calls
    // `onEvict`.
    if (!Array.isArray(prefix) || prefix.length === 0) {
      return false;
    }

    for (const entry of this.#order) {
      if (keyBeginsWith(entry.key, prefix)) {
        this.#order.delete(entry);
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
    this.#order.clear();
  }
}
