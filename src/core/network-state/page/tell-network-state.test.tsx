/*
 * Checks that the offline and online events of a page reach main as messages on two channels, and
 * that this ends when the application quits.
 */
import { expect, it } from "vitest";
import { beforeFrameStartsFirstInjectionToken } from "#core/application/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { networkOfflineChannel, networkOnlineChannel } from "../contracts.ts";
import { networkRendererFeature } from "./feature.ts";

it("tells main when the network goes and comes, until the window closes", async () => {
  const { mainDi, rendererDi, startApplication, quitApplication } = getApplicationStubForTesting({
    mainFeatures: [messagingFeature],
    rendererFeatures: [networkRendererFeature],
  });
  const states: string[] = [];
  mainDi.register(
    ...[networkOfflineChannel, networkOnlineChannel].map((channel) =>
      getMessageChannelListenerInjectable({
        id: "test",
        channel,
        // `void` drops the new length that `push` returns.
        getHandler: () => () => void states.push(channel.id),
      }),
    ),
  );
  // The work due before a frame starts is run by hand after this, and both are awaited before the
  // first event.
  await startApplication();
  await rendererDi.inject(runManyInjectionToken)(beforeFrameStartsFirstInjectionToken)();

  dispatchEvent(new Event("offline"));
  dispatchEvent(new Event("online"));
  // Read without waiting, so the messages must have arrived before `dispatchEvent` returns.
  expect(states).toEqual(["network-offline", "network-online"]);

  await quitApplication();
  dispatchEvent(new Event("offline"));
  // Still 2, as the last event added nothing.
  expect(states).toHaveLength(2);
});
