/*
 * Runs a main container and two window containers over a fake message bridge and checks what
 * followers see of values computed in main. The setup starts only the windows, so that each test
 * decides when main starts and whether it has a provider by then. A change to `counts` passes
 * through main's provider to the followers, whose `seen` lists record it. Meanwhile `computing`
 * holds the cluster ids whose count is being observed at its source.
 */
import {
  autorun,
  computed,
  observable,
  onBecomeObserved,
  onBecomeUnobserved,
  runInAction,
} from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  getComputedChannel,
  getMessageChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import { getMessageBridgeFake } from "#testing/message-bridge.ts";
import { computedChannelValueReceiverChannel } from "./channels.ts";
import {
  followComputedChannelInjectionToken,
  getComputedChannelObserverInjectable,
} from "./contracts.ts";
import { computedChannelFeature } from "./feature.ts";

const podCountChannel = getComputedChannel<number, string>("pod-count");

let bridge: ReturnType<typeof getMessageBridgeFake>;
let main: Container;
let windows: readonly [Container, Container];
const counts = observable.map<string, number>();
let computing: string[];

const podCountObserverInjectable = getComputedChannelObserverInjectable(
  podCountChannel,
  (_di, clusterId) => {
    const count = computed(() => counts.get(clusterId) ?? 0);
    // An id is added each time a count starts to be observed, so a second entry for the same id
    // would mean that main computes it twice.
    onBecomeObserved(count, () => computing.push(clusterId));
    onBecomeUnobserved(count, () => {
      computing = computing.filter((id) => id !== clusterId);
    });

    return count;
  },
);

/** What a follower sees, from the first value on. */
const follow = (di: Container, clusterId: string) => {
  const count = di.inject(followComputedChannelInjectionToken)({
    channel: podCountChannel,
    pendingValue: "pending",
  })(clusterId);
  const seen: unknown[] = [];
  // The autorun reads at once, before an answer has been taken in, so each list starts with the
  // pending value. Stopping it is what makes the computed value unobserved.
  const stop = autorun(() => seen.push(count.get()));
  onTestFinished(stop);

  return { seen, stop };
};

beforeEach(async () => {
  bridge = getMessageBridgeFake();
  main = createContainer("main");
  windows = [createContainer("window"), createContainer("other-window")];
  computing = [];
  // The map outlives a single test, so its entries are put back each time.
  counts.replace({ a: 1, b: 10 });

  for (const di of [main, ...windows]) {
    registerFeature(di, computedChannelFeature);
  }

  bridge.involveMainLikeDi(main);
  windows.forEach(bridge.involveRendererLikeDi);

  for (const di of windows) {
    await di.inject(startApplicationInjectionToken)();
  }
});

const startMain = async () => {
  main.register(podCountObserverInjectable);
  await main.inject(startApplicationInjectionToken)();
};

it("follows what another process computes, as long as anybody wants to know", async () => {
  await startMain();
  const first = follow(windows[0], "a");
  // This window has already received 1, but following clears a value that nobody in it followed,
  // so it starts at pending. Main then sends 1 again, which `first` doesn't record because it
  // equals what it has.
  const second = follow(windows[1], "a");
  const other = follow(windows[1], "b");

  runInAction(() => counts.set("a", 2));
  first.stop();
  runInAction(() => counts.set("a", 3));

  expect(first.seen).toEqual(["pending", 1, 2]);
  expect(second.seen).toEqual(["pending", 1, 2, 3]);
  expect(other.seen).toEqual(["pending", 10]);
  expect(computing).toEqual(["a", "b"]);

  second.stop();
  expect(computing).toEqual(["b"]);
  // Nobody followed `a` in between, so the window starts at pending again and then gets the
  // current 3, not the 2 that it saw last.
  expect(follow(windows[0], "a").seen).toEqual(["pending", 3]);
});

it("knows a value in every process, until nobody follows it any more", async () => {
  await startMain();
  const { stop } = follow(windows[0], "a");
  const count = windows[1].inject(followComputedChannelInjectionToken)({
    channel: podCountChannel,
    pendingValue: "pending",
  })("a");
  // A read outside a reaction doesn't follow anything. The 1 is there because main sends its
  // values to all processes.
  expect(count.get()).toBe(1);

  stop();
  expect(count.get()).toBe("pending");
});

it("keeps a value whose follower hears late that another has left", async () => {
  await startMain();
  const first = follow(windows[0], "a");

  bridge.setAsync(true);
  first.stop();
  const { seen } = follow(windows[1], "a");
  const messages: (() => Promise<void>)[] = [];
  await bridge.messagePropagation((deliver) => messages.push(deliver));
  bridge.setAsync(false);

  // Each message goes to main and both windows. Main has heard both before the windows hear the first.
  const [leaving, , , coming] = messages;
  // A set keeps the first place of each entry, so main's two deliveries run first and aren't
  // repeated. Main thus sends 1 for the new follower before that follower's window hears of the
  // leaving, which must not clear the 1.
  for (const deliver of new Set([leaving, coming, ...messages])) {
    await deliver?.();
  }

  expect(seen).toEqual(["pending", 1]);
});

it("serves who followed before the provider was there", async () => {
  const { seen } = follow(windows[0], "a");
  const inMain = follow(main, "a");

  // Main announces its providers once it has loaded, and followers answer by repeating what they
  // follow.
  await startMain();

  expect(seen).toEqual(["pending", 1]);
  expect(inMain.seen).toEqual(["pending", 1]);
});

it("follows a provider that comes late, and leaves with its feature", async () => {
  await main.inject(startApplicationInjectionToken)();
  const { seen } = follow(windows[0], "a");

  main.register(podCountObserverInjectable);
  expect(seen).toEqual(["pending", 1]);

  // It goes on undisturbed when others come.
  main.register(
    getComputedChannelObserverInjectable(getComputedChannel<number>("other"), () =>
      observable.box(1),
    ),
  );
  expect(computing).toEqual(["a"]);

  main.deregister(podCountObserverInjectable);
  // The window still follows `a`, but without a provider main no longer reads the count.
  expect(computing).toEqual([]);
});

it("sends a value once that changes 1,000 times in one action", async () => {
  let arrived = 0;
  windows[0].register(
    getMessageChannelListenerInjectable({
      id: "count",
      channel: computedChannelValueReceiverChannel,
      getHandler: () => () => {
        arrived += 1;
      },
    }),
  );
  await startMain();
  const { seen } = follow(windows[0], "a");
  // The first value has arrived by now, and only what the action below causes is to be counted.
  arrived = 0;

  // Reactions wait for the end of the outermost action, so main's runs once and sees 1,000, not
  // the 999 values before it.
  runInAction(() => {
    for (let count = 1; count <= 1_000; count++) {
      counts.set("a", count);
    }
  });

  expect(seen).toEqual(["pending", 1, 1_000]);
  expect(arrived).toBe(1);
});
