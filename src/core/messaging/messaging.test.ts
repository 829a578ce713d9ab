/*
 * Tests messaging between one main and two windows, each with its own container. Peers carry
 * encoded bytes between them in microtasks, so where a message has to travel, a test waits for a
 * macrotask before it looks at what was heard. Listeners are registered after the start, which
 * relies on the listening to follow changes.
 */
import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Injectable } from "#core/container/alias.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  mainProcessInjectionToken,
  pageServicesInjectionToken,
} from "#core/desktop-access/page/contracts.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import { createPeer, type Peer, type PeerTransport } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { substitute } from "#testing/overrides.ts";
import {
  firstAnswersChannel,
  getMessageChannel,
  getMessageChannelListenerInjectable,
  getMessageChannelToMain,
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "./contracts.ts";
import { messagingFeatureForMain } from "./main/feature.ts";
import { firstAnswersInjectionToken } from "./page/contracts.ts";
import { messagingFeatureForRenderer } from "./page/feature.ts";

const newsChannel = getMessageChannel<unknown>("news");
const halfChannel = getRequestChannel<number, unknown>("half");

let main: Container;
let window: Container;
let otherWindow: Container;
let heard: string[];

/**
 * Listeners note their name with the message, so `heard` shows who got what, as in "main: rain".
 */
const listenToNews = (name: string, channel = newsChannel) =>
  getMessageChannelListenerInjectable({
    id: name,
    channel,
    getHandler: () => (news) => heard.push(`${name}: ${news}`),
  });

const answerHalf = (getHalf: (number: number) => unknown) =>
  getRequestChannelListenerInjectable({ channel: halfChannel, getHandler: () => getHalf });

/** Main with two windows, joined by the true protocol but without a browser. */
beforeEach(async () => {
  heard = [];
  // One set of services for main, shared by the peers of both windows; each window has its own set
  // below.
  const services = createServices<DesktopWindow>();
  const windows: DesktopWindow[] = [];

  const createWindow = () => {
    const pageServices = createServices<Peer>();
    const page: Peer & PeerTransport = createPeer({
      services,
      // A function, because `shown` is made further down and holds this very peer.
      sender: () => shown,
      // Put off to a microtask, so bytes arrive in the order sent, but only after the sender's
      // code has run on.
      transmit: (bytes) => queueMicrotask(() => toMain.receive(bytes)),
    });
    const toMain: Peer & PeerTransport = createPeer({
      services: pageServices,
      sender: () => toMain,
      transmit: (bytes) => queueMicrotask(() => page.receive(bytes)),
    });
    const shown = { page } as unknown as DesktopWindow;
    windows.push(shown);

    const di = createContainer("window");
    registerFeature(di, messagingFeatureForRenderer);
    di.register(
      provide(mainProcessInjectionToken, () => toMain as unknown as MainProcess),
      provide(pageServicesInjectionToken, () => pageServices),
    );

    return di;
  };

  main = createContainer("main");
  registerFeature(main, messagingFeatureForMain);
  main.register(
    provide(
      desktopInjectionToken,
      () => ({ services, windows: { all: () => windows } }) as unknown as Desktop,
    ),
  );
  window = createWindow();
  otherWindow = createWindow();

  // Starting turns on the following of listeners; those that tests register later are enlisted by
  // it.
  for (const di of [main, window, otherWindow]) {
    await di.inject(startApplicationInjectionToken)();
  }
});

it.each([
  ["main", () => main],
  ["a window", () => window],
])("brings a message of %s to all listeners, to each once", async (_name, getSender) => {
  main.register(listenToNews("main"), listenToNews("also main"));
  window.register(listenToNews("window"));
  otherWindow.register(listenToNews("other window"));

  // From a window the path is longer: to the listeners of main, then through the broker to both
  // windows. The sending window hears its own message that way, too.
  getSender().inject(sendMessageToChannelInjectionToken)(newsChannel, "rain");
  await setImmediate();

  // Sorted, since it counts who heard and not in which order. Just four entries show that main's
  // listeners are not called again when the broker sends on.
  expect(heard.toSorted()).toEqual([
    "also main: rain",
    "main: rain",
    "other window: rain",
    "window: rain",
  ]);
});

it("spares windows the messages of a channel to main", async () => {
  // Has the same id as `newsChannel`, but is for main, so the window sends no broker message and
  // the other window's listener hears nothing.
  const channel = getMessageChannelToMain<unknown>("news");
  main.register(listenToNews("main", channel));
  window.register(listenToNews("window", channel));

  otherWindow.inject(sendMessageToChannelInjectionToken)(channel, "rain");
  await setImmediate();

  expect(heard).toEqual(["main: rain"]);
});

it("keeps 10,000 messages in order, also while a handler is still being made", async () => {
  const received: unknown[] = [];
  const ready = Promise.withResolvers<void>();
  main.register(
    getMessageChannelListenerInjectable({
      id: "late",
      channel: newsChannel,
      // The handler is not there until `ready` resolves, so what arrives before then has to be
      // kept.
      getHandler: async () => {
        await ready.promise;

        return (message) => received.push(message);
      },
    }),
  );
  const sent = Array.from({ length: 10_000 }, (_, index) => index);

  for (const message of sent) {
    window.inject(sendMessageToChannelInjectionToken)(newsChannel, message);

    // Messages 0 to 5,000 get to main before the handler exists; 5,001 to 9,999 are sent once it
    // may be made.
    if (message === 5_000) {
      await setImmediate();
      ready.resolve();
    }
  }

  await setImmediate();
  expect(received).toEqual(sent);
});

it("answers windows and main itself alike, with the value or the error of the handler", async () => {
  const failure = { isOk: false, error: { message: "odd" } };
  main.register(
    answerHalf(async (number) => {
      if (number < 0) {
        throw new Error("negative");
      }

      // 3 gives `failure` as a plain value, so the request resolves with it; 4 gives 2, and -1 has
      // thrown above.
      return number % 2 ? failure : number / 2;
    }),
  );

  for (const di of [main, window]) {
    const requestHalf = (number: number) =>
      di.inject(requestFromChannelInjectionToken)(halfChannel, number);

    await expect(requestHalf(4)).resolves.toBe(2);
    await expect(requestHalf(3)).resolves.toEqual(failure);
    await expect(requestHalf(-1)).rejects.toThrow("negative");
  }
});

it("tells pages at their start what they all ask, for once", async () => {
  const countChannel = getRequestChannel<void, number>("count");
  let count = 0;
  main.register(
    answerHalf(() => 0),
    getRequestChannelListenerInjectable({
      channel: countChannel,
      isAskedAtStart: true,
      getHandler: () => () => ++count,
    }),
  );
  const request = window.inject(requestFromChannelInjectionToken);
  // Runs the handler of "count" for the first time. "half" is not marked as asked at start and is
  // left out.
  const answers = await request(firstAnswersChannel);
  expect(answers).toMatchObject({ count: 1 });
  expect(answers).not.toHaveProperty("half");

  substitute(otherWindow, firstAnswersInjectionToken, new Map(Object.entries(answers)));
  const requestOfOther = otherWindow.inject(requestFromChannelInjectionToken);
  // The first answer, 1, comes from the map without asking main; the second runs the handler again
  // and gives 2.
  expect([await requestOfOther(countChannel), await requestOfOther(countChannel)]).toEqual([1, 2]);
});

it("tells who asks when nobody answers", async () => {
  // Main finds no listener in its own container, while the window's request goes out over the
  // connection, hence the other text.
  await expect(main.inject(requestFromChannelInjectionToken)(halfChannel, 1)).rejects.toThrow(
    'No handlers for request channel "half" have been registered',
  );
  await expect(window.inject(requestFromChannelInjectionToken)(halfChannel, 1)).rejects.toThrow(
    'Nobody handles "half"',
  );
});

it("follows listeners that come and go, until the application closes", async () => {
  const requestHalf = () => window.inject(requestFromChannelInjectionToken)(halfChannel, 4);
  // One action makes one change for the reaction, which withdraws the old listener before it
  // enlists the next for the same channel.
  const replace = (old: Injectable, next: Injectable) =>
    runInAction(() => {
      main.deregister(old);
      main.register(next);
    });
  const first = answerHalf(() => "first");
  const second = answerHalf(() => "second");

  main.register(first);
  expect(await requestHalf()).toBe("first");
  replace(first, second);
  expect(await requestHalf()).toBe("second");

  // `second` stays registered; closing alone withdraws it.
  await main.inject(closeApplicationInjectionToken)();
  await expect(requestHalf()).rejects.toThrow('Nobody handles "half"');
});

it("drops messages while a listener is not enabled", () => {
  const isEnabled = observable.box(false);
  main.register(
    getMessageChannelListenerInjectable({
      id: "sometimes",
      channel: newsChannel,
      isEnabled: () => isEnabled,
      getHandler: () => (news) => heard.push(String(news)),
    }),
  );
  const send = main.inject(sendMessageToChannelInjectionToken);

  // Not kept for later: once enabled, the listener hears only what is sent from then on. Main
  // calls its own listeners directly, so no wait is needed.
  send(newsChannel, "dropped");
  runInAction(() => isEnabled.set(true));
  send(newsChannel, "heard");

  expect(heard).toEqual(["heard"]);
});
