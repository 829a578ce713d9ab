import { assertElement, DRRQueue, type FlowItem } from "./drr-queue.ts";
import { Condition, FairCondition } from "./signals.ts";

/** A queue whose readers can wait for items, and whose writers for room. */
export abstract class BlockingQueue<Item, Data> {
  readonly #capacity: number;
  readonly #canRead = new Condition();

  constructor(capacity = Number.MAX_SAFE_INTEGER) {
    this.#capacity = capacity;
  }

  abstract get length(): number;
  protected abstract enqueue(item: Item): void;
  protected abstract dequeue(): Data | undefined;
  protected abstract waitForRoom(item: Item, timeout?: number): Promise<boolean>;
  protected abstract tellOfRoom(): void;

  get isEmpty(): boolean {
    return this.length === 0;
  }

  get isFull(): boolean {
    return this.length >= this.#capacity;
  }

  push(item: Item): number {
    if (this.isFull) {
      throw new RangeError(`Maximum queue capacity (${this.#capacity}) reached`);
    }

    this.enqueue(item);
    // Also when there were items: who was woken for them may not have taken them yet, and others wait, too.
    this.#canRead.notify();

    return this.length;
  }

  /** Gives the new length, or nothing when there was no room in time. */
  async pushOrWait(item: Item, timeout?: number): Promise<number | undefined> {
    await repeatUntilDeadline(
      () => this.isFull,
      (left) => this.waitForRoom(item, left),
      timeout,
    );

    return this.isFull ? undefined : this.push(item);
  }

  shift(): Data | undefined {
    const data = this.dequeue();
    this.tellOfRoom();

    return data;
  }

  /** Gives nothing when none came in time. */
  async shiftOrWait(timeout?: number): Promise<Data | undefined> {
    await repeatUntilDeadline(
      () => this.isEmpty,
      (left) => this.#canRead.wait(left),
      timeout,
    );

    return this.shift();
  }
}

const repeatUntilDeadline = async (
  hasToWait: () => boolean,
  wait: (timeout?: number) => Promise<boolean>,
  timeout?: number,
) => {
  const deadline = timeout === undefined ? undefined : Date.now() + timeout;

  while (hasToWait()) {
    const left = deadline === undefined ? undefined : Math.max(0, deadline - Date.now());

    if (!(await wait(left))) {
      return;
    }
  }
};

/** Gives items in the order in which they came. */
export class Queue<Item> extends BlockingQueue<Item, Item> {
  readonly #items: Item[] = [];
  readonly #canWrite = new Condition();

  get length() {
    return this.#items.length;
  }

  protected enqueue(item: Item) {
    assertElement(item);
    this.#items.push(item);
  }

  protected dequeue() {
    return this.#items.shift();
  }

  protected waitForRoom(_item: Item, timeout?: number) {
    return this.#canWrite.wait(timeout);
  }

  protected tellOfRoom() {
    this.#canWrite.notify();
  }
}

/** Serves flows in turns, its writers, too. */
export class FairQueue<Data> extends BlockingQueue<FlowItem<Data>, Data> {
  readonly #items = new DRRQueue<Data>();
  readonly #canWrite = new FairCondition();

  get length() {
    return this.#items.length;
  }

  protected enqueue(item: FlowItem<Data>) {
    this.#items.push(item);
  }

  protected dequeue() {
    return this.#items.shift();
  }

  protected waitForRoom({ id }: FlowItem<Data>, timeout?: number) {
    return this.#canWrite.wait(id, timeout);
  }

  protected tellOfRoom() {
    this.#canWrite.notify();
  }
}
