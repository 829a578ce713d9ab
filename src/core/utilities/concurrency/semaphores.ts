import { Condition, FairCondition } from "./signals.ts";

/** Counts permits. While tasks wait, the count is negative. */
abstract class Permits {
  #value: number;

  constructor(value: number) {
    this.#value = value;
  }

  protected abstract wakeNext(): void;

  get value(): number {
    return this.#value;
  }

  /** Takes a permit if one is free. */
  take(): boolean {
    if (this.#value <= 0) {
      return false;
    }

    this.#value -= 1;

    return true;
  }

  /** Gives a permit back. */
  signal(): void {
    this.#value += 1;

    if (this.#value <= 0) {
      this.wakeNext();
    }
  }

  protected async takeOrWait(wait: () => Promise<boolean>): Promise<boolean> {
    this.#value -= 1;

    if (this.#value >= 0) {
      return true;
    }

    const isHeld = await wait();

    if (!isHeld) {
      this.#value += 1;
    }

    return isHeld;
  }

  protected async runAndSignal<Answer>(task: () => Answer): Promise<Awaited<Answer>> {
    try {
      return await task();
    } finally {
      this.signal();
    }
  }
}

/** Lets so many tasks in at once. */
export class Semaphore extends Permits {
  readonly #condition = new Condition();

  protected wakeNext() {
    this.#condition.notify();
  }

  /** False when no permit became free in time. */
  wait(timeout?: number): Promise<boolean> {
    return this.takeOrWait(() => this.#condition.wait(timeout));
  }

  async protect<Answer>(task: () => Answer): Promise<Awaited<Answer>> {
    await this.wait();

    return this.runAndSignal(task);
  }
}

/** A semaphore that serves flows in turns. */
export class FairSemaphore extends Permits {
  readonly #condition = new FairCondition();

  protected wakeNext() {
    this.#condition.notify();
  }

  wait(flowId: string, timeout?: number): Promise<boolean> {
    return this.takeOrWait(() => this.#condition.wait(flowId, timeout));
  }

  async protect<Answer>(flowId: string, task: () => Answer): Promise<Awaited<Answer>> {
    await this.wait(flowId);

    return this.runAndSignal(task);
  }
}

const assertLocked = ({ value }: Permits) => {
  if (value > 0) {
    throw new RangeError("Calling unlock() without a previous lock() is not allowed");
  }
};

/** Lets one task in at a time. */
export class Mutex {
  readonly #semaphore = new Semaphore(1);

  lock(timeout?: number): Promise<boolean> {
    return this.#semaphore.wait(timeout);
  }

  tryLock(): boolean {
    return this.#semaphore.take();
  }

  unlock(): void {
    assertLocked(this.#semaphore);
    this.#semaphore.signal();
  }

  protect<Answer>(task: () => Answer): Promise<Awaited<Answer>> {
    return this.#semaphore.protect(task);
  }
}

/** A mutex that serves flows in turns. */
export class FairMutex {
  readonly #semaphore = new FairSemaphore(1);

  lock(flowId: string, timeout?: number): Promise<boolean> {
    return this.#semaphore.wait(flowId, timeout);
  }

  tryLock(): boolean {
    return this.#semaphore.take();
  }

  unlock(): void {
    assertLocked(this.#semaphore);
    this.#semaphore.signal();
  }

  protect<Answer>(flowId: string, task: () => Answer): Promise<Awaited<Answer>> {
    return this.#semaphore.protect(flowId, task);
  }
}

/** Holds tasks up until so many have come, again and again. */
export class Barrier {
  readonly #parties: number;
  readonly #entrance = new Semaphore(0);
  readonly #exit = new Semaphore(0);
  #count = 0;

  constructor(parties: number) {
    this.#parties = parties;
  }

  async phase1(): Promise<void> {
    this.#count += 1;

    if (this.#count === this.#parties) {
      this.#open(this.#entrance);
    }

    await this.#entrance.wait();
  }

  async phase2(): Promise<void> {
    this.#count -= 1;

    if (this.#count === 0) {
      this.#open(this.#exit);
    }

    await this.#exit.wait();
  }

  async wait(): Promise<void> {
    await this.phase1();
    await this.phase2();
  }

  #open(turnstile: Semaphore) {
    for (let party = 0; party < this.#parties; party += 1) {
      turnstile.signal();
    }
  }
}

/** Holds a semaphore for a group: the first in takes it, the last out gives it back. */
export class Lightswitch {
  readonly #semaphore: Semaphore;
  #holders = 0;
  #taken: Promise<boolean> | undefined;

  constructor(semaphore: Semaphore) {
    this.#semaphore = semaphore;
  }

  async lock(): Promise<void> {
    this.#holders += 1;

    if (this.#holders === 1) {
      this.#taken = this.#semaphore.wait();
    }

    await this.#taken;
  }

  unlock(): void {
    this.#holders -= 1;

    if (this.#holders === 0) {
      this.#semaphore.signal();
    }
  }
}

/** Lets in many readers or one writer. Readers that come after a writer wait for it. */
export class ReadWriteLock {
  readonly #turnstile = new Semaphore(1);
  readonly #roomEmpty = new Semaphore(1);
  readonly #readers = new Lightswitch(this.#roomEmpty);

  async protectReader<Answer>(task: () => Answer): Promise<Awaited<Answer>> {
    await this.#turnstile.wait();
    this.#turnstile.signal();
    await this.#readers.lock();

    try {
      return await task();
    } finally {
      this.#readers.unlock();
    }
  }

  async protectWriter<Answer>(task: () => Answer): Promise<Awaited<Answer>> {
    await this.#turnstile.wait();
    await this.#roomEmpty.wait();
    this.#turnstile.signal();

    try {
      return await task();
    } finally {
      this.#roomEmpty.signal();
    }
  }
}
