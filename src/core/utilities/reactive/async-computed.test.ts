/*
 * Checks a computed value whose function is asynchronous: when it runs, what it shows while a run
 * is pending, and which results it drops. The tests hold each run open in `listings` and answer it
 * by its index, so they decide the order in which runs finish. Readings are recorded by a MobX
 * autorun, and so show changes rather than single states.
 */
import { setImmediate } from "node:timers/promises";
import { autorun, comparer, type IObservableValue, observable, runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import { asyncComputed } from "./async-computed.ts";

type Listing = { readonly namespace: string; readonly answer: (pods: string[]) => void };

describe("asyncComputed", () => {
  let namespace: IObservableValue<string>;
  let listings: Listing[];

  const listPods = () => {
    const { promise, resolve } = Promise.withResolvers<string[]>();
    // The namespace is read before anything is awaited, which is how the run comes to depend on
    // it.
    listings.push({ namespace: namespace.get(), answer: resolve });

    return promise;
  };

  const answer = async (index: number, ...pods: string[]) => {
    listings[index]?.answer(pods);
    // Gives the promise callbacks time to run, so that the answer has arrived before the test goes
    // on.
    await setImmediate();
  };

  const select = (name: string) => runInAction(() => namespace.set(name));

  /** What somebody sees who watches all the time. */
  const readingsOf = ({ value, pending }: ReturnType<typeof asyncComputed<string[]>>) => {
    const readings: string[] = [];
    // A pending run is marked with an ellipsis: "a1…" is the old value shown while a new run goes
    // on.
    autorun(() => readings.push(`${value.get()}${pending.get() ? "…" : ""}`));

    return readings;
  };

  beforeEach(() => {
    namespace = observable.box("a");
    listings = [];
  });

  it("runs again when an observable changes that the function has read", async () => {
    const pods = asyncComputed({
      getValueFromObservedPromise: listPods,
      valueWhenPending: ["none"],
    });
    const readings = readingsOf(pods);

    await answer(0, "a1");
    select("b");
    await answer(1, "b1");

    expect(listings.map((listing) => listing.namespace)).toEqual(["a", "b"]);
    expect(readings).toEqual(["none…", "a1", "none…", "b1"]);
  });

  it("keeps showing the latest value if told to", async () => {
    const pods = asyncComputed({
      getValueFromObservedPromise: listPods,
      valueWhenPending: ["none"],
      betweenUpdates: "show-latest-value",
    });
    const readings = readingsOf(pods);

    await answer(0, "a1");
    // Starts a new run though no observable has changed.
    pods.invalidate();
    await answer(1, "a2");

    expect(readings).toEqual(["none…", "a1", "a1…", "a2"]);
  });

  it("drops the result of a run that a newer one has overtaken", async () => {
    const pods = asyncComputed({
      getValueFromObservedPromise: listPods,
      valueWhenPending: ["none"],
    });
    const readings = readingsOf(pods);

    // Run 0 is still open here. Its answer comes after that of run 1 and must add no reading.
    select("b");
    await answer(1, "b1");
    await answer(0, "a1");
    select("c");
    // Run 0 is long settled and run 2 stays open, so the last reading remains the pending one.
    await answer(0, "a1");

    expect(readings).toEqual(["none…", "b1", "none…"]);
  });

  it("starts no run before the first reading, and none for further ones", async () => {
    const pods = asyncComputed({ getValueFromObservedPromise: listPods });
    expect(listings).toHaveLength(0);

    // Reading `pending` is enough to start the run, and reading `value` next to it starts no
    // second one.
    expect([pods.pending.get(), pods.value.get()]).toEqual([true, undefined]);
    await answer(0, "a1");

    expect([pods.pending.get(), pods.value.get()]).toEqual([false, ["a1"]]);
    expect(listings).toHaveLength(1);

    pods.invalidate();
    expect(pods.value.get()).toBeUndefined();
    expect(listings).toHaveLength(2);
  });

  it("tells its readers only of values that differ", async () => {
    const pods = asyncComputed({
      getValueFromObservedPromise: listPods,
      betweenUpdates: "show-latest-value",
      equals: comparer.structural,
    });
    const readings: unknown[] = [];
    autorun(() => readings.push(pods.value.get()));

    await answer(0, "a1");
    pods.invalidate();
    // A new array with the same content: by structural comparison nothing has changed, so the
    // autorun is not called.
    await answer(1, "a1");
    pods.invalidate();
    await answer(2, "a2");

    expect(readings).toEqual([undefined, ["a1"], ["a2"]]);
  });
});
