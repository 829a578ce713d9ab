/*
 * Sends a message without content to the matching channel whenever the window fires its "offline"
 * or "online" event. The listening begins before the first frame starts and ends when the
 * application closes.
 */
import {
  beforeFrameStartsFirstInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { voidMessageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import { networkOfflineChannel, networkOnlineChannel } from "../contracts.ts";

export const tellingOfNetworkState = getTemporalStartableStoppable({
  id: "telling-of-network-state",
  getStartAndGetStopper: (di) => () => {
    const sendFor = di.inject(voidMessageChannelSenderForInjectionToken);

    // Both removers go into one stopper, so that stopping leaves neither listener behind.
    return disposer(
      addWindowEventListener("offline", sendFor(networkOfflineChannel)),
      addWindowEventListener("online", sendFor(networkOnlineChannel)),
    );
  },
  whenToStart: beforeFrameStartsFirstInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
