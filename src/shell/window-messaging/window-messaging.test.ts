/*
 * Runs the main and page features of window messaging against each other in one process, joined by
 * a fake message bridge. Main reads its windows from the shared list `open`, which `openWindow`
 * and the functions it returns change the way real windows would: opening, closing, crashing and
 * reloading. Each page is a container of its own, so a reload means a new container under the same
 * window id. The tests cover messages, requests, followed values and whether a window is open.
 */
import { setImmediate } from "node:timers/promises";
import { autorun, computed, observable, onBecomeUnobserved, runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import {
  getComputedChannel,
  getMessageChannel,
  getRequestChannel,
  messageChannelListenerInjectionToken,
} from "#core/messaging/contracts.ts";
import { decode, encode } from "#desktop/connection/codec.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { getMessageBridgeFake } from "#testing/message-bridge.ts";
import {
  allWindows,
  applicationWindowId,
  computedChannelOfWindowInjectionToken,
  getWindowComputedChannelProviderInjectableBunch,
  getWindowKey,
  getWindowMessageListenerInjectableBunch,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
  sendMessageToWindowInjectionToken,
  type WindowForMessaging,
  type WindowId,
  windowIsOpenReactiveInjectionToken,
  windowsForMessagingInjectionToken,
} from "./contracts.ts";
import { windowMessagingMainFeature } from "./main/feature.ts";
import { windowMessagingRendererFeature } from "./page/feature.ts";

const greetingChannel = getMessageChannel<string>("greeting");
const halfChannel = getRequestChannel<number, unknown>("half");
const countChannel = getComputedChannel<number, string>("count");

/**
 * Both sub-windows have the id "pod", so only the kind tells them apart. Addressing that looked at
 * the id alone would fail here.
 */
const logs: WindowId = { kind: "logs", id: "pod" };
const shell: WindowId = { kind: "shell", id: "pod" };

let main: Container;
let bridge: ReturnType<typeof getMessageBridgeFake>;
/**
 * Shallow, so that the list holds the very entries pushed into it. A deep array would turn them
 * into observable copies, and removing an entry by reference would no longer find it.
 */
const open = observable.array<WindowForMessaging>([], { deep: false });

// The containers are new for each test, but `open` outlives them and has to be emptied by hand.
beforeEach(async () => {
  bridge = getMessageBridgeFake();
  main = createContainer("main");
  runInAction(() => open.clear());
  registerFeature(main, windowMessagingMainFeature);
  main.register(
    getInjectable({
      id: "open-windows-of-test",
      injectionToken: windowsForMessagingInjectionToken,
      // The box itself is never set again. Whoever reads it goes on to read the array inside, and
      // it is the array's changes that reach them.
      instantiate: () => observable.box(open, { deep: false }) as never,
    }),
  );
  bridge.involveMainLikeDi(main);
  await main.inject(startApplicationInjectionToken)();
});

const createPage = (id: WindowId) => {
  const di = createContainer(getWindowKey(id));

  // Compared by reference, so the application window has to be given as the constant itself. Its
  // page gets no ref and thereby takes the fallback in the page feature.
  if (id !== applicationWindowId) {
    di.register(
      getInjectable2({
        id: "sub-window-ref",
        injectionToken: subWindowRefInjectionToken,
        instantiate: () => () => ({ kindId: id.kind, id: id.id }),
      }),
    );
  }

  registerFeature(di, windowMessagingRendererFeature);
  bridge.involveRendererLikeDi(di);

  return di;
};

/** Opens a window whose page has not started yet. `reload` gives its next page. */
const openWindow = (id: WindowId) => {
  // Reassigned by `reload`, and `send` and `start` read it when they are called, so both reach the
  // page that is current then.
  let page = createPage(id);
  const connectedPage = observable.box<object | undefined>(page, { deep: false });
  const entry: WindowForMessaging = {
    id,
    window: {
      connectedPage,
      // Plays the part of the real window's delivery. Each matching listener gets a copy of its
      // own that went through the codec, so listeners share no object with the sender.
      send: ({ channel, data }) => {
        for (const listener of page.injectMany(messageChannelListenerInjectionToken)) {
          if (listener.channel.id === channel) {
            listener.handler(decode(encode(data)));
          }
        }
      },
    },
  };
  // From here on the window counts as open with a connected page, although that page has not
  // started. Tests that need a loading window rely on this gap.
  runInAction(() => open.push(entry));

  // The entry stays in the list, which is the difference from `close`: the window is still open
  // but has no page.
  const crash = () => runInAction(() => connectedPage.set(undefined));

  // `page` here is the first page for good. After a reload, use the container that `reload`
  // resolves to.
  return {
    page,
    start: () => page.inject(startApplicationInjectionToken)(),
    close: () => runInAction(() => open.remove(entry)),
    crash,
    // The steps up to the first await run at once, so the old page is gone as soon as this is
    // called, even when nobody awaits it. `prepare` comes before the new page is connected and
    // started, so its listeners are there for requests that have been waiting.
    reload: async (prepare = (_page: Container) => {}) => {
      crash();
      // Gives main a turn to notice that the page has gone before the next one takes its place.
      await setImmediate();
      page = createPage(id);
      prepare(page);
      runInAction(() => connectedPage.set(page));
      await page.inject(startApplicationInjectionToken)();

      return page;
    },
  };
};

const openStarted = async (id: WindowId) => {
  const window = openWindow(id);
  await window.start();

  return window;
};

/**
 * The id is a parameter so that one page can hold two listeners for the same channel, which the
 * case of the ambiguous answer needs.
 */
const answerWith = (answer: (request: number, from: WindowId) => unknown, id = "half") =>
  getWindowRequestListenerInjectableBunch({
    id,
    channel: halfChannel,
    handler: { instantiate: () => () => answer },
  });

it("sends a message to one window, or to all", async () => {
  const heard: unknown[] = [];
  const windows = [await openStarted(applicationWindowId), await openStarted(logs)] as const;

  for (const { page } of windows) {
    page.register(
      getWindowMessageListenerInjectableBunch({
        id: "greeting",
        channel: greetingChannel,
        handler: {
          instantiate: () => () => (greeting, from) => heard.push([page.id, greeting, from]),
        },
      }),
    );
  }

  const send = windows[1].page.inject(sendMessageToWindowInjectionToken);
  await send(applicationWindowId, greetingChannel, "hello");
  // Taking the entries out empties the list too, so the count further down starts from zero.
  expect(heard.splice(0)).toEqual([[applicationWindowId, "hello", logs]]);

  // This page never starts. Sending to all must resolve nevertheless, and after the close just the
  // two started windows have heard it.
  const closedEarly = openWindow(shell);
  await send(allWindows, greetingChannel, "all");
  closedEarly.close();
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  // The sender is among all windows and hears its own message.
  expect(heard).toContainEqual([getWindowKey(logs), "all", logs]);

  await expect(send(shell, greetingChannel, "nobody")).rejects.toThrow(
    'Cannot deliver to sub-window "pod" of kind "shell": it is not open',
  );
});

// Each row names the case, prepares the "logs" window and gives what the application window gets
// for the request 4: the answer itself or the error. In the first row 4 / 2 gives 2, together with
// the id of the window that asked.
it.each<[string, (window: Awaited<ReturnType<typeof openStarted>>) => unknown, unknown]>([
  [
    "what it answers",
    ({ page }) => page.register(answerWith((asked, from) => [asked / 2, from])),
    [2, applicationWindowId],
  ],
  [
    "why its listener fails",
    ({ page }) =>
      page.register(
        answerWith(() => {
          throw new TypeError("odd");
        }),
      ),
    new Error("odd"),
  ],
  [
    "that its answer can't be sent",
    ({ page }) => page.register(answerWith(() => () => {})),
    expect.objectContaining({ message: expect.stringContaining("not serializable") }),
  ],
  [
    "that nobody listens",
    () => {},
    new Error('sub-window "pod" of kind "logs" has no listener for request channel "half"'),
  ],
  [
    "that two listen",
    ({ page }) => page.register(answerWith(Number), answerWith(Number, "another")),
    new Error(
      'sub-window "pod" of kind "logs" has 2 listeners for request channel "half", so its answer is ambiguous',
    ),
  ],
  ...(["close", "crash", "reload"] as const).map(
    (end): [string, (window: Awaited<ReturnType<typeof openStarted>>) => unknown, unknown] => [
      `that it went, by ${end}`,
      (window) =>
        window.page.register(
          answerWith(() => {
            // The window goes while it is being asked, and the promise below never settles. The
            // asker can therefore only hear of it from main, which has to notice that the window
            // or its page has gone.
            void window[end]();

            return new Promise(() => {});
          }),
        ),
      new Error('sub-window "pod" of kind "logs" closed before answering'),
    ],
  ),
])("tells who asks a window %s", async (_name, prepare, outcome) => {
  const { page } = await openStarted(applicationWindowId);
  prepare(await openStarted(logs));

  const answer = page.inject(requestFromWindowInjectionToken)(logs, halfChannel, 4);

  // A rejection becomes a plain value here, so one assertion serves the rows with answers and
  // those with errors.
  expect(await answer.catch((error) => error)).toEqual(outcome);
});

it("lets a request wait for a window that is still loading, or loads anew", async () => {
  const { page } = await openStarted(applicationWindowId);
  const request = () => page.inject(requestFromWindowInjectionToken)(logs, halfChannel, 4);
  const loading = openWindow(logs);
  loading.page.register(answerWith((asked) => asked / 2));

  // Asked before the page has started, so it has to wait for the start on the next line. The
  // answer is 4 / 2 = 2.
  const answer = request();
  await loading.start();
  expect(await answer).toBe(2);

  // Not awaited yet: the old page has already gone when the request is made. The new page divides
  // by 4, so the answer 1 proves that it answered and not the old one, which would have given 2.
  const reloaded = loading.reload((page) => page.register(answerWith((asked) => asked / 4)));
  expect(await request()).toBe(1);
  await reloaded;

  loading.close();
  const closed = openWindow(logs);
  // This window closes before its page ever starts, so the waiting request has to be rejected
  // instead of waiting on.
  const noAnswer = request();
  closed.close();
  await expect(noAnswer).rejects.toThrow("it is not open");
});

// Followers are numbered in the order in which the provider is asked for a value, and `ended`
// collects the numbers whose value nobody observes any more. Together they show that each change
// of page leads to a new subscription and that none is left behind on the providing side.
it("follows a value through all that happens to the two windows", async () => {
  const count = observable.box(1);
  const followers: WindowId[] = [];
  const ended: number[] = [];
  const provide = getWindowComputedChannelProviderInjectableBunch({
    id: "count",
    channel: countChannel,
    provide: {
      instantiate: () => () => (_name, follower) => {
        // `push` returns the new length, so the first follower is number 1.
        const number = followers.push(follower);
        const value = computed(() => count.get());
        onBecomeUnobserved(value, () => ended.push(number));

        return value;
      },
    },
  });
  const seen: unknown[] = [];
  const follow = (di: Container) => {
    const value = di.inject(computedChannelOfWindowInjectionToken)({
      of: logs,
      channel: countChannel,
      pendingValue: "pending",
    })("pods");

    return autorun(() => seen.push(value.get()));
  };
  // Waits until exactly these values have been seen, then forgets them, so each step checks only
  // what is new since the last.
  const expectNext = async (...values: readonly unknown[]) => {
    await vi.waitFor(() => expect(seen).toEqual(values));
    seen.length = 0;
  };

  const application = await openStarted(applicationWindowId);
  follow(application.page);
  await expectNext("pending");

  const first = await openStarted(logs);
  // Registered after the page has started, and the follower that has been pending must still get
  // its value.
  first.page.register(provide);
  await expectNext(1);
  runInAction(() => count.set(2));
  await expectNext(2);

  first.close();
  await expectNext("pending");
  const second = openWindow(logs);
  second.page.register(provide);
  await second.start();
  // Shows that the follower is connected to the second window by itself: it never asked again, and
  // it gets the current 2.
  await expectNext(2);

  const stop = follow(await application.reload());
  await expectNext("pending", 2);
  // Three subscriptions so far: to the first logs page, to the second, and the one of the reloaded
  // application page.
  expect(followers).toEqual(Array(3).fill(applicationWindowId));
  // Number 2 ended because the application page that followed was replaced. Number 1 went down
  // with the first logs page and is not reported.
  expect(ended).toEqual([2]);
  stop();
  await vi.waitFor(() => expect(ended).toEqual([2, 3]));

  const another = await openStarted(shell);
  follow(another.page);
  await vi.waitFor(() => expect(followers).toHaveLength(4));
  // The autorun in this page is never disposed, so closing the window has to be enough to end
  // number 4.
  another.close();
  await vi.waitFor(() => expect(ended).toEqual([2, 3, 4]));
});

it("knows which windows are open, once it knows", async () => {
  const { page } = await openStarted(applicationWindowId);
  const window = openWindow(logs);
  // Awaited because the reactive value is only handed out once the state is known. That is why the
  // first value below is already true and no false comes before it.
  const isOpen = await page.inject(windowIsOpenReactiveInjectionToken)(logs);
  const seen: boolean[] = [];
  onTestFinished(autorun(() => seen.push(isOpen.get())));

  window.close();

  // Checked without waiting: the close has to reach the reactive value synchronously.
  expect(seen).toEqual([true, false]);
});
