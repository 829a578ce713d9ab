/*
 * Pins down how long subscribed data lives and what its subscribers see, first for data that is
 * loaded by keys, then for data that a source pushes or derives. A faked clock drives the claims
 * and grace periods, so seconds pass at once and the limits can be hit exactly. Each `createDi`
 * gives a container whose timeouts run on that clock; the bunch under test is registered there and
 * its subscribable injected.
 */
import { computed, observable, runInAction } from "mobx";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  derivedSubscribable,
  getSubscribableInjectableBunch,
  readOnce,
  type Sink,
  type Source,
  type Subscribable,
  setSubscribableTimeoutInjectionToken,
} from "./contracts.ts";

/**
 * Moves the clock by nothing, which still lets pending promises go on.
 */
const flush = () => vi.advanceTimersByTimeAsync(0);
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1_000);

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

const createDi = () => {
  const di = createContainer("test");
  di.register(
    getInjectable2({
      id: "set-subscribable-timeout",
      injectionToken: setSubscribableTimeoutInjectionToken,
      // Gives the function that cancels the timeout, as the subscribables expect. `setTimeout` is
      // looked up on each call and so is the faked one.
      instantiate: () => () => (callback, milliseconds) => {
        const timer = setTimeout(callback, milliseconds);

        return () => clearTimeout(timer);
      },
    }),
  );

  return di;
};

describe("data that is loaded", () => {
  const load = vi.fn<(clusterId: string) => Promise<string>>();

  // Makes a new container each time, so that nothing loaded in one test is still there in the
  // next.
  const getBackups = () => {
    const di = createDi();
    const backups = getSubscribableInjectableBunch<string, [clusterId: string]>()({
      id: "backups",
      load: { instantiate: () => () => load },
    });
    di.register(backups);

    return (clusterId: string) => di.inject(backups.subscribable, clusterId);
  };

  let backupsOf: (clusterId: string) => Subscribable<string>;

  beforeEach(() => {
    load.mockReset();
    // The number counts all loads, not those of one cluster, and the current call is already in
    // it: loading "a" and then "b" gives "1. of a" and "2. of b".
    load.mockImplementation(async (clusterId) => `${load.mock.calls.length}. of ${clusterId}`);
    backupsOf = getBackups();
  });

  it("is loaded once for all subscribers of the same keys", async () => {
    const values = ["a", "a", "b"].map((id) => backupsOf(id).subscribe().value);

    expect((await Promise.all(values)).map((value) => value.get())).toEqual([
      "1. of a",
      "1. of a",
      "2. of b",
    ]);
  });

  it("outlives its last subscriber by the grace period", async () => {
    const subscription = backupsOf("a").subscribe();
    const value = await subscription.value;
    // Claimed, the subscription holds the data for a whole minute without being disposed.
    subscription.claim();
    await seconds(60);
    expect(value.get()).toBe("1. of a");

    subscription.dispose();
    // Four seconds are within the grace period of five. The next subscriber's dispose starts it
    // anew, so the value is still there eight seconds after the first dispose, and gone five after
    // the second.
    await seconds(4);
    const next = backupsOf("a").subscribe();
    next.claim();
    next.dispose();
    await seconds(4);
    expect(value.get()).toBe("1. of a");

    await seconds(1);
    expect(() => value.get()).toThrow(
      'Tried to read subscribable "backups(a)" before its first value arrived. Await the subscription\'s value promise, which resolves once it has one.',
    );
    // Nothing is left of the first load, so reading once more loads again.
    expect(await readOnce(backupsOf("a"))).toBe("2. of a");
  });

  it("is dropped when nobody claims it", async () => {
    const subscribable = backupsOf("a");
    const value = await subscribable.subscribe().value;
    await seconds(4);
    // Comes at 4 s and is not claimed either. Counted from the first subscription, the data is
    // live at 8 s, no longer live but still readable at 13 s, and gone at 14 s.
    subscribable.subscribe();

    await seconds(4);
    expect(subscribable.isLive()).toBe(true);

    await seconds(5);
    expect([subscribable.isLive(), value.get()]).toEqual([false, "1. of a"]);

    await seconds(1);
    expect(() => value.get()).toThrow("Tried to read");
    // Nothing may stay scheduled once the data is dropped.
    expect(vi.getTimerCount()).toBe(0);
  });

  it("is refreshed, but not while it loads", async () => {
    const subscription = backupsOf("a").subscribe();
    // The first load is still under way, so this starts no second one.
    subscription.refresh();
    const value = await subscription.value;
    expect(load).toHaveBeenCalledOnce();

    subscription.refresh();
    await flush();
    expect(value.get()).toBe("2. of a");

    // A refresh that fails leaves the last value in place instead of taking it from the
    // subscribers.
    load.mockRejectedValue(new Error("offline"));
    subscription.refresh();
    await flush();
    expect(value.get()).toBe("2. of a");

    subscription.dispose();
    // A disposed subscription can't refresh: the count stays at three, for the first load, the
    // refresh and the one that failed.
    subscription.refresh();
    expect(load).toHaveBeenCalledTimes(3);
  });

  it("is loaded again for who comes after a failure", async () => {
    load.mockRejectedValueOnce(new Error("offline"));
    const subscription = backupsOf("a").subscribe();
    await expect(subscription.value).rejects.toThrow("offline");

    // Even a claim on the failed subscription must not keep the failure for the next subscriber,
    // who gets a second load.
    subscription.claim();
    expect((await backupsOf("a").subscribe().value).get()).toBe("2. of a");
  });

  it("can be seen through a function", async () => {
    const lengths = derivedSubscribable(backupsOf("a"), (text) => text.length);

    // "1. of a" has seven characters. Reading once leaves no subscription behind, so the data is
    // not live afterwards.
    expect(await readOnce(lengths)).toBe(7);
    expect(lengths.isLive()).toBe(false);
  });
});

describe("data of a source", () => {
  const getSubscribable = (source: Source<number>) => {
    const di = createDi();
    const bunch = getSubscribableInjectableBunch<number>()({
      id: "some-data",
      gracePeriodMs: 1_000,
      source: { instantiate: () => () => () => source },
    });
    di.register(bunch);

    return di.inject(bunch.subscribable);
  };

  it("takes nothing from a source that was stopped", async () => {
    // Gathers the sink of each start: the first belongs to the source that gets stopped, the
    // second to its successor.
    const sinks: Sink<number>[] = [];
    const stop = vi.fn();
    const subscribable = getSubscribable({
      start: (sink) => {
        sinks.push(sink);

        return stop;
      },
    });
    const subscription = subscribable.subscribe();

    // Disposed before any value came. After the grace period of one second the source is stopped
    // and the promise rejects, so nobody waits for ever.
    subscription.dispose();
    await seconds(1);
    await expect(subscription.value).rejects.toThrow(
      'Subscribable "some-data()" went idle before its first value arrived.',
    );
    expect(stop).toHaveBeenCalledOnce();

    const next = subscribable.subscribe();
    sinks[1]?.push(1);
    sinks[1]?.push(2);
    // Pushed last, through the sink of the stopped source. The value stays 2, so late pushes can't
    // overwrite the data of the current source.
    sinks[0]?.push(3);
    expect((await next.value).get()).toBe(2);
  });

  it.each<[string, Source<number>]>([
    [
      "tells",
      {
        // Fails while `start` is still running, before there is a function to stop it with.
        start: (sink) => {
          sink.fail(new Error("offline"));

          return () => {};
        },
      },
    ],
    [
      "throws",
      {
        start: () => {
          throw new Error("offline");
        },
      },
    ],
  ])("hears at once of a failure that the source %s", async (_how, source) => {
    await expect(getSubscribable(source).subscribe().value).rejects.toThrow("offline");
  });

  it("is there for later subscribers when it comes after a failure", async () => {
    let sink: Sink<number> | undefined;
    const subscribable = getSubscribable({
      start: (given) => {
        sink = given;

        return () => {};
      },
    });
    const { value } = subscribable.subscribe();
    sink?.fail(new Error("offline"));
    await expect(value).rejects.toThrow("offline");

    // The failure has not closed the sink. The later subscriber gets this value from the same
    // start; a new one would have replaced `sink` and waited for another push.
    sink?.push(1);

    expect((await subscribable.subscribe().value).get()).toBe(1);
  });

  it("follows what it is derived from", async () => {
    const count = observable.box(1);
    const derive = vi.fn(() => ({
      value: computed(() => count.get() * 2),
      ready: Promise.resolve(),
      stop: () => {},
    }));
    // Serves the first derivation alone, whose `ready` rejects. The next subscriber derives again
    // and gets the doubled count.
    derive.mockImplementationOnce(() => ({
      value: computed(() => 0),
      ready: Promise.reject(new Error("offline")),
      stop: () => {},
    }));
    const subscribable = getSubscribable({ derive });
    await expect(subscribable.subscribe().value).rejects.toThrow("offline");

    const value = await subscribable.subscribe().value;
    // Changes the count after the value was handed out. The same value then reads 2 * 2 = 4,
    // without another subscription.
    runInAction(() => count.set(2));
    expect(value.get()).toBe(4);
  });
});
