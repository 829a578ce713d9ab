/*
 * Wraps an iterable so that free-standing iteration functions can be written as method calls.
 * Steps such as `map` put their result in a new chain and leave the current one as it is, while
 * endings such as `toArray` or `forEach` read the items and give a plain result. The only state is
 * the wrapped iterable, so whether a chain can be read twice depends on that: an array allows it,
 * a generator is used up after one pass.
 */
import { getOrInsert } from "#core/utilities/collections/maps.ts";
import { countBy, find, first, forEach, join, reduce, some } from "./iteration-ends.ts";
import {
  concat,
  counts,
  filter,
  filterMap,
  flatMap,
  intersperse,
  intersperseFilterWith,
  intersperseWith,
  map,
  type Truthy,
  take,
} from "./iteration-steps.ts";

/** Steps through an iterable written in reading order. Nothing is read before the last of them asks. */
export class Chain<Item> implements Iterable<Item> {
  readonly #items: Iterable<Item>;

  constructor(items: Iterable<Item>) {
    this.#items = items;
  }

  [Symbol.iterator](): Iterator<Item> {
    return this.#items[Symbol.iterator]();
  }

  filter<Kept extends Item>(predicate: (item: Item) => item is Kept): Chain<Kept>;
  filter(predicate: (item: Item) => unknown): Chain<Item>;
  filter(predicate: (item: Item) => unknown) {
    // The bare name is the imported function. The method of the same name is reached only through
    // `this`.
    return new Chain(filter(this.#items, predicate));
  }

  filterMap<Mapped>(mapper: (item: Item) => Mapped): Chain<Truthy<Mapped>> {
    return new Chain(filterMap(this.#items, mapper));
  }

  map<Mapped>(mapper: (item: Item) => Mapped): Chain<Mapped> {
    return new Chain(map(this.#items, mapper));
  }

  flatMap<Mapped>(mapper: (item: Item) => Iterable<Mapped>): Chain<Mapped> {
    return new Chain(flatMap(this.#items, mapper));
  }

  /** Calls the side effect with each item as it passes. */
  tap(sideEffect: (item: Item) => unknown): Chain<Item> {
    return this.map((item) => {
      // What the side effect returns is dropped, so a promise from it is not awaited.
      sideEffect(item);

      return item;
    });
  }

  concat<Other>(others: Iterable<Other>): Chain<Item | Other> {
    return new Chain(concat(this.#items, others));
  }

  take(count: number): Chain<Item> {
    return new Chain(take(this.#items, count));
  }

  counts(): Chain<[item: Item, count: number]> {
    return new Chain(counts(this.#items));
  }

  intersperse<Separator>(separator: Separator): Chain<Item | Separator> {
    return new Chain(intersperse(this.#items, separator));
  }

  intersperseWith<Separator>(makeSeparator: () => Separator): Chain<Item | Separator> {
    return new Chain(intersperseWith(this.#items, makeSeparator));
  }

  intersperseFilterWith<Separator>(
    makeSeparator: () => Separator,
  ): Chain<NonNullable<Item> | Separator> {
    return new Chain(intersperseFilterWith(this.#items, makeSeparator));
  }

  find<Found extends Item>(predicate: (item: Item) => item is Found): Found | undefined;
  find(predicate: (item: Item) => unknown): Item | undefined;
  find(predicate: (item: Item) => unknown) {
    return find(this.#items, predicate);
  }

  some(predicate: (item: Item) => unknown): boolean {
    return some(this.#items, predicate);
  }

  first(): Item | undefined {
    return first(this.#items);
  }

  join(separator: string): string {
    return join(this.#items, separator);
  }

  /** Combines the items one after the other, starting with the first. */
  fold(combine: (folded: Item, item: Item) => Item): Item | undefined {
    // Spreading reads the whole iterable at once, so it must be finite. For 1, 2, 3 the start is 1
    // and the others are 2 and 3. With no items the start is `undefined`, which the return type
    // allows for.
    const [start, ...others] = this.#items;

    return reduce(others, combine, start as Item);
  }

  forEach(action: (item: Item) => unknown): void {
    forEach(this.#items, action);
  }

  toArray(): Item[] {
    return [...this.#items];
  }

  toSet(): Set<Item> {
    // Duplicates fall together, and each item keeps the place of its first occurrence.
    return new Set(this.#items);
  }

  /** The values of each key, in order. */
  toMap<Key, Value>(this: Chain<readonly [Key, Value]>): Map<Key, Value[]> {
    const lists = new Map<Key, Value[]>();

    for (const [key, value] of this.#items) {
      // The pairs a-1, b-2, a-3 give the list 1, 3 for a and 2 for b.
      getOrInsert(lists, key, []).push(value);
    }

    return lists;
  }

  /** How many times each item occurs, by its text. */
  count(): Record<string, number> {
    return countBy(this.#items);
  }

  /** `chain.collect((items) => new HashSet(items, toId))` */
  collect<Collected>(collector: (items: Iterable<Item>) => Collected): Collected {
    // The collector receives the wrapped iterable itself, not this chain.
    return collector(this.#items);
  }

  /** Calls each function of the chain with each of the items, one function after the other. */
  applyForEach<Argument>(
    this: Chain<(item: Argument) => unknown>,
    items: Iterable<Argument>,
  ): void {
    // Copied first because the items are read once per function, and a generator would be empty
    // after the first.
    const all = [...items];

    for (const action of this.#items) {
      // Functions f and g with items 1 and 2 run as f(1), f(2), g(1), g(2).
      all.forEach((item) => {
        action(item);
      });
    }
  }
}
