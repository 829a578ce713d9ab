/*
 * Keeps a record in main of what the page in each window follows, and sends the unfollowing
 * messages for a page once it has gone. Opened windows are watched for connecting pages, and each
 * page gets its own map. The administration messages that come from a window fill and empty that
 * map, so what is left in it when the page goes is what still has to be ended.
 */
import {
  beforeApplicationIsLoadingInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import {
  computedChannelAdministrationChannel,
  type FollowingMessage,
  type Observation,
} from "../contracts.ts";

/**
 * A page that crashes, reloads or closes can't say that it follows nothing any more, so main says it.
 * Otherwise its values would be computed and sent for ever.
 */
export const forgettingGonePages = getTemporalStartableStoppable({
  id: "forgetting-followers-in-gone-pages",
  getStartAndGetStopper: (di) => () => {
    const { services, windows } = di.inject(desktopInjectionToken);
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);
    const followedByPage = new WeakMap<DesktopWindow, Map<string, Observation>>();

    const followPages = (window: DesktopWindow) =>
      window.on("pageConnected", (page) => {
        // The next page of a window may connect before the last one has gone.
        const followed = new Map<string, Observation>();
        // Messages from the window are recorded for the new page from now on. The handler below
        // still holds the map of its own page, so a late `pageGone` of the previous page ends only
        // what that map contains.
        followedByPage.set(window, followed);

        const stop = window.on("pageGone", (gone) => {
          if (gone !== page) {
            return;
          }

          // A page goes once, so its handler is removed and doesn't pile up on a window that
          // reloads often.
          stop();

          for (const observation of followed.values()) {
            sendMessageToChannel(computedChannelAdministrationChannel, {
              ...observation,
              status: "became-unobserved",
            });
          }
        });
      });

    return disposer(
      windows.on("opened", followPages),
      services.onMessage(computedChannelAdministrationChannel.id, (message, window) => {
        const { status, ...observation } = message as FollowingMessage;
        const followed = followedByPage.get(window);

        if (status === "became-observed") {
          followed?.set(observation.observationId, observation);
        } else {
          followed?.delete(observation.observationId);
        }
      }),
    );
  },
  whenToStart: beforeApplicationIsLoadingInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
