/*
 * Joins two containers, main and window, with the fake bridge and checks how messages and requests
 * pass between them. Before each test both are made anew. Both listen to the count channel and
 * note what they hear in one shared list, while only main answers on the echo channel. Each test
 * starts the containers itself, since the last one also asks before the start.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { getMessageBridgeFake } from "./message-bridge.ts";

const countChannel = getMessageChannel<number>("count");
const echoChannel = getRequestChannel<unknown, unknown>("echo");

describe("containers joined by a bridge", () => {
  let bridge: ReturnType<typeof getMessageBridgeFake>;
  let main: Container;
  let window: Container;
  let heard: string[];

  const start = () =>
    Promise.all([main, window].map((di) => di.inject(startApplicationInjectionToken)()));

  beforeEach(() => {
    heard = [];
    bridge = getMessageBridgeFake();
    main = createContainer("main");
    window = createContainer("window");
    registerFeature(main, messagingFeature);
    registerFeature(window, messagingFeature);
    bridge.involveMainLikeDi(main);
    bridge.involveRendererLikeDi(window);

    main.register(
      getRequestChannelListenerInjectable({
        channel: echoChannel,
        // Gives back what it got, so any difference between question and answer comes from the way
        // between them.
        getHandler: () => (value) => value,
      }),
      getMessageChannelListenerInjectable({
        id: "count-down",
        channel: countChannel,
        getHandler: (di) => (count) => {
          heard.push(`main: ${count}`);

          // Each message above 0 makes main send the next lower one, so a single 2 is followed by
          // 1 and 0, and then it ends.
          if (count > 0) {
            di.inject(sendMessageToChannelInjectionToken)(countChannel, count - 1);
          }
        },
      }),
    );
    window.register(
      getMessageChannelListenerInjectable({
        id: "hear",
        channel: countChannel,
        getHandler: () => (count) => heard.push(`window: ${count}`),
      }),
    );
  });

  it("hear each message once, at once", async () => {
    await start();
    main.inject(sendMessageToChannelInjectionToken)(countChannel, 0);
    window.inject(sendMessageToChannelInjectionToken)(countChannel, 0);

    // Both sides hear each of the two messages, the sender included. Nothing is awaited after
    // sending, which shows that delivery is synchronous.
    expect(heard).toEqual(["main: 0", "window: 0", "main: 0", "window: 0"]);
  });

  it("hear parked messages when the test lets them", async () => {
    await start();
    bridge.setAsync(true);
    window.inject(sendMessageToChannelInjectionToken)(countChannel, 2);
    expect(heard).toEqual([]);

    // Delivers only the 2 that was waiting. The 1 that main sends while it handles the 2 stays
    // parked.
    await bridge.messagePropagation();
    expect(heard).toEqual(["main: 2", "window: 2"]);

    // Delivers the 1 and also the 0 that is sent because of it, until nothing waits.
    await bridge.messagePropagationRecursive();
    expect(heard.slice(2)).toEqual(["main: 1", "window: 1", "main: 0", "window: 0"]);
  });

  it("get copies, with all that errors tell", async () => {
    await start();
    // Structured cloning alone would drop the code, as it is not one of an error's standard
    // properties.
    const sent = { list: [1], error: Object.assign(new Error("gone"), { code: "ENOENT" }) };
    const request = window.inject(requestFromChannelInjectionToken);
    const answer = (await request(echoChannel, sent)) as typeof sent;

    expect(answer.list).toEqual([1]);
    // A shared list would let one side change what the other holds, which can't happen between
    // real processes.
    expect(answer.list).not.toBe(sent.list);
    expect(answer.error.code).toBe("ENOENT");
    // A function can't be copied, so the request is rejected instead of handing it over as it is.
    await expect(request(echoChannel, () => {})).rejects.toThrow(
      'The argument when requesting from channel "echo" was not serializable',
    );
  });

  it("let windows ask main only once it listens", async () => {
    const ask = (di: Container) => di.inject(requestFromChannelInjectionToken)(echoChannel, 1);

    // Main reaches its own listener even before the start, while the same request from the window
    // is still rejected.
    await expect(ask(main)).resolves.toBe(1);
    await expect(ask(window)).rejects.toThrow(
      'Tried to make a request but no listeners for channel "echo" was discovered in any DIs',
    );
    await start();
    await expect(ask(window)).resolves.toBe(1);
  });
});
