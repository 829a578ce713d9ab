/*
 * Passes messages and requests from one window to another. A message is delivered and done with,
 * while a request gets a correlation id and an entry in the pending map, which holds the way to
 * settle it. An answer, a failed delivery or the loss of the page settles the entry.
 */
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  answerRequestChannel,
  relayMessageChannel,
  relayRequestChannel,
  type WireResult,
  wireError,
} from "../channels.ts";
import type { WindowId } from "../contracts.ts";
import { deliverToWindowInjectable } from "./open-windows.ts";

export const relayMessageListenerInjectable = getRequestChannelListenerInjectable({
  channel: relayMessageChannel,
  getHandler: (di) => {
    const deliver = di.inject(deliverToWindowInjectable);

    return ({ to, ...message }) => deliver(to, { type: "message", ...message });
  },
});

/** The requests that windows have not answered yet, by correlation id. */
export const pendingWindowRequestsInjectable = make(
  "pending-window-requests",
  () => new Map<string, { readonly to: WindowId; readonly settle: (result: WireResult) => void }>(),
);

export const relayRequestListenerInjectable = getRequestChannelListenerInjectable({
  channel: relayRequestChannel,
  getHandler: (di) => {
    const deliver = di.inject(deliverToWindowInjectable);
    const pending = di.inject(pendingWindowRequestsInjectable);
    let count = 0;

    return ({ to, ...request }) => {
      count += 1;
      const correlationId = `window-request-${count}`;
      const { promise, resolve } = Promise.withResolvers<WireResult>();

      // Failures also resolve the promise, as a wire result. The entry goes first, so a later
      // answer with the same id finds nothing.
      const settle = (result: WireResult) => {
        pending.delete(correlationId);
        resolve(result);
      };

      // The entry must exist before delivery starts, so that an answer or a closing window can
      // find it. The first request is "window-request-1".
      pending.set(correlationId, { to, settle });
      deliver(to, { type: "request", correlationId, ...request }).catch((error: unknown) =>
        settle(wireError(error)),
      );

      return promise;
    };
  },
});

export const answerRequestListenerInjectable = getRequestChannelListenerInjectable({
  channel: answerRequestChannel,
  getHandler: (di) => {
    const pending = di.inject(pendingWindowRequestsInjectable);

    // An answer to a request that is settled already is ignored.
    return ({ correlationId, result }) => pending.get(correlationId)?.settle(result);
  },
});
