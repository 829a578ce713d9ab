import { assertFlowId, DRRQueue } from "./drr-queue.ts";

type Waiter<Value> = {
  readonly wake: (value: Value) => void;
  hasLeft: boolean;
};

/** Wakes those who wait, in the order of their queue. */
export abstract class SignalBase<Value> {
  /** What was sent last. */
  value: Value | undefined;

  protected abstract shiftWaiter(): Waiter<Value> | undefined;

  /** Wakes the first who still waits. Without anybody the value is only remembered. */
  notify(value: Value): boolean {
    if (value === undefined) {
      throw new TypeError("Signal cannot send 'undefined'");
    }

    this.value = value;

    for (let waiter = this.shiftWaiter(); waiter; waiter = this.shiftWaiter()) {
      if (!waiter.hasLeft) {
        waiter.wake(value);

        return true;
      }
    }

    return false;
  }

  notifyAll(value: Value): boolean {
    const hasWokenAny = this.notify(value);

    if (hasWokenAny) {
      this.notifyAll(value);
    }

    return hasWokenAny;
  }

  protected waitIn(
    enqueue: (waiter: Waiter<Value>) => void,
    timeout?: number,
  ): Promise<Value | undefined> {
    const { promise, resolve } = Promise.withResolvers<Value | undefined>();
    let timer: ReturnType<typeof setTimeout> | undefined;

    const waiter: Waiter<Value> = {
      hasLeft: false,
      wake: (value) => {
        clearTimeout(timer);
        resolve(value);
      },
    };
    enqueue(waiter);

    if (timeout !== undefined) {
      timer = setTimeout(() => {
        waiter.hasLeft = true;
        resolve(undefined);
      }, timeout);
    }

    return promise;
  }
}

/** Wakes first who came first. */
export class Signal<Value> extends SignalBase<Value> {
  readonly #waiters: Waiter<Value>[] = [];

  protected shiftWaiter() {
    return this.#waiters.shift();
  }

  /** Gives nothing when the time is over, in milliseconds. */
  wait(timeout?: number): Promise<Value | undefined> {
    return this.waitIn((waiter) => this.#waiters.push(waiter), timeout);
  }
}

/** Wakes flows in turns. */
export class FairSignal<Value> extends SignalBase<Value> {
  readonly #waiters = new DRRQueue<Waiter<Value>>();

  protected shiftWaiter() {
    return this.#waiters.shift();
  }

  async wait(flowId: string, timeout?: number): Promise<Value | undefined> {
    assertFlowId(flowId);

    return this.waitIn(
      (waiter) => this.#waiters.push({ id: flowId, data: waiter, size: 1 }),
      timeout,
    );
  }
}

/** Something that becomes true for those who wait for it. */
export class Condition {
  readonly #signal = new Signal<true>();

  notify(): boolean {
    return this.#signal.notify(true);
  }

  notifyAll(): boolean {
    return this.#signal.notifyAll(true);
  }

  /** False when the time is over. */
  async wait(timeout?: number): Promise<boolean> {
    return (await this.#signal.wait(timeout)) ?? false;
  }
}

/** A condition that wakes flows in turns. */
export class FairCondition {
  readonly #signal = new FairSignal<true>();

  notify(): boolean {
    return this.#signal.notify(true);
  }

  notifyAll(): boolean {
    return this.#signal.notifyAll(true);
  }

  async wait(flowId: string, timeout?: number): Promise<boolean> {
    return (await this.#signal.wait(flowId, timeout)) ?? false;
  }
}
