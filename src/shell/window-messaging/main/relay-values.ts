/*
 * Relays values from the window that has them to the window that follows them. Observing stores an
 * entry and asks the followed window for the value; what that window publishes is looked up by
 * observation id and sent on to the observer. The entries are shared with the code that follows
 * windows, which starts them again for a new page.
 */
import { make } from "#core/container/injectable.ts";
import {
  type ComputedChannelArgument,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import { observeChannel, publishValueChannel, unobserveChannel } from "../channels.ts";
import type { WindowId } from "../contracts.ts";
import { sendIfListeningInjectable } from "./open-windows.ts";

/** One value of a window that another follows. It outlives the window that is followed. */
type WindowObservation = {
  readonly observer: WindowId;
  readonly of: WindowId;
  readonly channelId: string;
  readonly argument: ComputedChannelArgument;
};

export const windowObservationsInjectable = make(
  "window-observations",
  () => new Map<string, WindowObservation>(),
);

/**
 * Sends the request only if the followed window listens. Otherwise nothing goes out, and the
 * stored entry is what lets it be sent once a page listens there.
 */
export const startObservationInjectable = make("start-window-observation", (di) => {
  const send = di.inject(sendIfListeningInjectable);

  return (observationId: string, { observer, of, channelId, argument }: WindowObservation) =>
    send(of, { type: "observe", from: observer, channelId, argument, observationId });
});

export const endObservationInjectable = make("end-window-observation", (di) => {
  const observations = di.inject(windowObservationsInjectable);
  const send = di.inject(sendIfListeningInjectable);

  // Ending an unknown or already ended observation does nothing, so the observer and the clean-up
  // after a closed window may both ask for it.
  return (observationId: string) => {
    const observation = observations.get(observationId);

    if (observation) {
      observations.delete(observationId);
      send(observation.of, { type: "unobserve", observationId });
    }
  };
});

export const observeListenerInjectable = getRequestChannelListenerInjectable({
  channel: observeChannel,
  getHandler: (di) => {
    const observations = di.inject(windowObservationsInjectable);
    const start = di.inject(startObservationInjectable);

    return ({ observationId, from: observer, of, channelId, argument }) => {
      const observation = { observer, of, channelId, argument };
      // Stored before it is started, so that the first published value finds its observer.
      observations.set(observationId, observation);
      start(observationId, observation);
    };
  },
});

export const unobserveListenerInjectable = getRequestChannelListenerInjectable({
  channel: unobserveChannel,
  getHandler: (di) => {
    const end = di.inject(endObservationInjectable);

    return ({ observationId }) => end(observationId);
  },
});

export const publishValueListenerInjectable = getRequestChannelListenerInjectable({
  channel: publishValueChannel,
  getHandler: (di) => {
    const observations = di.inject(windowObservationsInjectable);
    const send = di.inject(sendIfListeningInjectable);

    return ({ observationId, value }) => {
      const observation = observations.get(observationId);

      // A value can still be under way when its observation ends; without an entry it is dropped.
      if (observation) {
        send(observation.observer, { type: "value", observationId, value });
      }
    };
  },
});
