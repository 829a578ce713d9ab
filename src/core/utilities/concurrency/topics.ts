import type { FlowItem } from "./drr-queue.ts";
import { type BlockingQueue, FairQueue, Queue } from "./queues.ts";

type Filter<Data> = (data: Data) => boolean;

/** The queue of a subscriber. */
type FilteredQueue<Item, Data> = {
  readonly queue: BlockingQueue<Item, Data>;
  readonly accepts: (item: Item) => boolean;
};

abstract class Topic<Item, Data> {
  readonly #queues = new Set<FilteredQueue<Item, Data>>();
  readonly #capacity: number | undefined;

  constructor(capacity?: number) {
    this.#capacity = capacity;
  }

  protected abstract createQueue(capacity?: number): BlockingQueue<Item, Data>;
  protected abstract getData(item: Item): Data;

  get subscribers(): number {
    return this.#queues.size;
  }

  /** Gives how many have taken it. Who has no room misses it. */
  publish(item: Item): number {
    const open = this.#getTakers(item).filter(({ isFull }) => !isFull);

    for (const queue of open) {
      queue.push(item);
    }

    return open.length;
  }

  /** The same, but waits for those without room. */
  async publishOrWait(item: Item, timeout?: number): Promise<number> {
    const lengths = await Promise.all(
      this.#getTakers(item).map((queue) => queue.pushOrWait(item, timeout)),
    );

    return lengths.filter((length) => length !== undefined).length;
  }

  subscribe(timeout?: number): AsyncIterableIterator<Data | undefined>;
  subscribe(filter?: Filter<Data>, timeout?: number): AsyncIterableIterator<Data | undefined>;
  /** Items from now on, until the iteration is ended. An empty one says that the time was over. */
  subscribe(
    filterOrTimeout?: Filter<Data> | number,
    timeout?: number,
  ): AsyncIterableIterator<Data | undefined> {
    const [filter, longestWait] =
      typeof filterOrTimeout === "number"
        ? [undefined, filterOrTimeout]
        : [filterOrTimeout, timeout];
    const queue = this.createQueue(this.#capacity);
    const subscription = {
      queue,
      accepts: (item: Item) => filter?.(this.getData(item)) ?? true,
    };
    this.#queues.add(subscription);

    return {
      next: async () =>
        this.#queues.has(subscription)
          ? { done: false, value: await queue.shiftOrWait(longestWait) }
          : { done: true, value: undefined },
      return: async () => {
        this.#queues.delete(subscription);

        return { done: true, value: undefined };
      },
      [Symbol.asyncIterator]() {
        return this;
      },
    };
  }

  #getTakers(item: Item) {
    return [...this.#queues].filter(({ accepts }) => accepts(item)).map(({ queue }) => queue);
  }
}

/** Hands each item to all who have subscribed. */
export class PubSub<Item> extends Topic<Item, Item> {
  protected createQueue(capacity?: number) {
    return new Queue<Item>(capacity);
  }

  protected getData(item: Item) {
    return item;
  }
}

/** The same, where each subscriber gets the flows in turns. */
export class FairPubSub<Data> extends Topic<FlowItem<Data>, Data> {
  protected createQueue(capacity?: number) {
    return new FairQueue<Data>(capacity);
  }

  protected getData({ data }: FlowItem<Data>) {
    return data;
  }
}
