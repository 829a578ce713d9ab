/*
 * Puts the queues, signals, locks and topics through short scenes, each with its own instance.
 * Order is recorded by pushing names to a list or by the results of successive calls. Short delays
 * and timeouts let waiting parties run or give up, so the order of the calls within a scene
 * matters.
 */
import { delay } from "es-toolkit";
import { expect, it } from "vitest";
import { DRRQueue } from "./drr-queue.ts";
import { Queue } from "./queues.ts";
import { Barrier, Mutex, ReadWriteLock, Semaphore } from "./semaphores.ts";
import { FairSignal, Signal } from "./signals.ts";
import { PubSub } from "./topics.ts";

it("serves flows in turns, each by what it has saved", () => {
  const queue = new DRRQueue<string>(3);
  queue.push({ id: "a", data: "a1", size: 2 });
  queue.push({ id: "a", data: "a2", size: 2 });
  queue.push({ id: "b", data: "b1", size: 5 });

  // With a quantum of 3, a sends a1 and has 1 left, too little for a2. b gets 3, too little for 5.
  // a then has 4, sends a2 and keeps 2; b has 6, sends b1 and keeps 1.
  expect([queue.shift(), queue.shift(), queue.shift(), queue.shift()]).toEqual([
    "a1",
    "a2",
    "b1",
    undefined,
  ]);

  // a has saved 2 and gets 3 more, b has saved 1.
  queue.push({ id: "b", data: "b2", size: 5 });
  queue.push({ id: "a", data: "a3", size: 5 });
  // b is first in line, but 1 + 3 does not cover 5 and it goes to the back. a has exactly 5 and
  // sends a3, then b comes to 7 and sends b2.
  expect([queue.shift(), queue.shift(), queue.length]).toEqual(["a3", "b2", 0]);
});

it("refuses items that would spoil a queue", () => {
  const queue = new DRRQueue<unknown>();

  expect(() => queue.push({ id: 1 as never, data: "", size: 1 })).toThrow(
    "Flow ID must be a string; got number",
  );
  expect(() => queue.push({ id: "a", data: undefined, size: 1 })).toThrow("undefined");
  // No deficit would ever reach such a size, and `shift` would go round without end.
  expect(() => queue.push({ id: "a", data: "", size: Number.POSITIVE_INFINITY })).toThrow("finite");
  // All checks run before anything is stored, so a refused item leaves no trace.
  expect(queue.length).toBe(0);
});

it("wakes flows in turns, and skips who has left", async () => {
  const signal = new FairSignal<number>();
  const woken: string[] = [];

  for (const [name, flow] of [
    ["x1", "x"],
    ["x2", "x"],
    ["y1", "y"],
  ] as const) {
    void signal.wait(flow).then(() => woken.push(name));
  }

  await Promise.resolve();
  signal.notifyAll(1);
  await delay(0);
  // x2 asked before y1, but flow x has had its turn with x1.
  expect(woken).toEqual(["x1", "y1", "x2"]);

  const plain = new Signal<string>();
  expect(await plain.wait(0)).toBeUndefined();
  const waiting = plain.wait();
  expect(plain.notify("now")).toBe(true);
  // The waiter that gave up before does not use up the notification.
  expect(await waiting).toBe("now");
  expect(plain.notify("late")).toBe(false);
});

it("gives each waiting reader an item, and waits for room", async () => {
  const queue = new Queue<string>(2);
  // Both start waiting on an empty queue, so each of the two pushes has to wake one of them.
  const readers = [queue.shiftOrWait(), queue.shiftOrWait()];
  queue.push("one");
  queue.push("two");
  expect(await Promise.all(readers)).toEqual(["one", "two"]);

  queue.push("three");
  queue.push("four");
  expect(() => queue.push("five")).toThrow("Maximum queue capacity (2) reached");
  // Nobody reads within the 5 ms, so "five" is not stored and the queue still holds two items.
  expect(await queue.pushOrWait("five", 5)).toBeUndefined();
  const writing = queue.pushOrWait("five");
  queue.shift();
  // `shift` brings the length down to 1 and wakes the writer, whose item makes it 2 again.
  expect(await writing).toBe(2);
});

it("lets in as many as there are permits", async () => {
  const semaphore = new Semaphore(1);
  expect(await semaphore.wait()).toBe(true);
  expect(await semaphore.wait(1)).toBe(false);
  const next = semaphore.wait();
  // One permit less two waits is -1: the wait that timed out in between no longer counts.
  expect(semaphore.value).toBe(-1);
  semaphore.signal();
  expect(await next).toBe(true);

  const mutex = new Mutex();
  await expect(
    mutex.protect(() => {
      throw new Error("failed");
    }),
  ).rejects.toThrow("failed");
  // Nothing is left to unlock, which shows that `protect` released the mutex although its task
  // threw.
  expect(() => mutex.unlock()).toThrow(RangeError);
  expect(mutex.tryLock()).toBe(true);
  mutex.unlock();
});

it("holds all up until the last has come, again and again", async () => {
  const barrier = new Barrier(3);

  // The second round shows that the barrier closes again once all three have passed.
  for (let round = 0; round < 2; round += 1) {
    let passed = 0;
    const pass = () => barrier.wait().then(() => (passed += 1));
    const first = [pass(), pass()];
    await delay(0);
    expect(passed).toBe(0);
    await Promise.all([...first, pass()]);
  }
});

it("lets readers in together, and not past a writer that waits", async () => {
  const lock = new ReadWriteLock();
  const steps: string[] = [];
  const getTask = (name: string) => async () => {
    steps.push(`${name} in`);
    await delay(1);
    steps.push(`${name} out`);
  };

  await Promise.all([
    lock.protectReader(getTask("a")),
    lock.protectReader(getTask("b")),
    lock.protectWriter(getTask("w")),
    lock.protectReader(getTask("c")),
  ]);

  // a and b overlap as readers. c asks while they are still in, but w was waiting before it, so c
  // has to follow w.
  expect(steps).toEqual(["a in", "b in", "a out", "b out", "w in", "w out", "c in", "c out"]);
});

it("hands items to all who want them and have room", async () => {
  const topic = new PubSub<number>(1);
  expect(topic.publish(0)).toBe(0);
  const even = topic.subscribe((item) => item % 2 === 0);
  const all = topic.subscribe(5);

  // Each publication reaches one subscriber: 1 is refused by the filter of `even`, and 2 finds
  // `all` still full with the unread 1.
  expect([topic.publish(1), topic.publish(2)]).toEqual([1, 1]);
  // 0 is even as well, but was published before anyone had subscribed and is not delivered later.
  expect([(await even.next()).value, (await all.next()).value]).toEqual([2, 1]);
  expect((await all.next()).value).toBeUndefined();
  await all.return?.();
  expect(topic.subscribers).toBe(1);
});
