/*
 * Joins several containers in one process by replacing, in each, the injected functions for
 * sending, enlisting and requesting. A message goes through the codec once and then to the
 * handlers enlisted in the joined containers, plus the sender's own injected listeners. A request
 * goes to a single handler and its answer comes back through the codec. The containers share the
 * map of message handlers, the map of request handlers that the main side fills and the windows
 * read, and a queue of parked deliveries. A container has to be involved before its listeners can
 * enlist here.
 */
import type { Container } from "#core/container/di.ts";
import {
  type Channel,
  enlistMessageChannelListenerInjectionToken,
  enlistRequestChannelListenerInjectionToken,
  type MessageChannelListener,
  messageChannelListenerInjectionToken,
  type RequestChannelListener,
  requestChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { invoke } from "#core/utilities/functions/invoke.ts";
import { decode, encode } from "#desktop/connection/codec.ts";
import { substitute } from "./overrides.ts";

type MessageHandler = MessageChannelListener["handler"];
type RequestHandler = RequestChannelListener["handler"];

/** Delivers a parked message. */
type Release = () => Promise<void>;

/** A copy as it would arrive in the other process. */
const copy = (value: unknown, failure: string) => {
  // Only a check: the clone is dropped. A function inside the value makes this throw, and the
  // caller's message then names the channel.
  try {
    // The connection would lose functions without a word.
    structuredClone(value);
  } catch (cause) {
    throw new TypeError(failure, { cause });
  }

  // Receivers get what the codec makes of the value, not the clone.
  return decode(encode(value));
};

/**
 * Joins a container that stands for the main process with those of windows, all in one process:
 *
 *     const bridge = getMessageBridgeFake();
 *     bridge.involveMainLikeDi(mainDi);
 *     bridge.involveRendererLikeDi(windowDi);
 *
 * Messages arrive at once, or when the test lets them.
 */
export const getMessageBridgeFake = () => {
  // Keyed by the channel object, not its id, so two channels with equal ids would not reach each
  // other.
  const messageHandlers = new Map<Container, Map<Channel, Set<MessageHandler>>>();
  const requestHandlers = new Map<Channel, RequestHandler>();
  let parked: Release[] = [];
  let areMessagesParked = false;

  const sendFrom =
    (di: Container) =>
    (channel: Channel, message?: unknown): void => {
      // Copied before handlers are looked up, so a bad message throws even when nobody listens.
      // The handlers of one send share this one copy.
      const copied = copy(
        message,
        `The data attempting to be sent to all listeners on channel "${channel.id}" was not serializable`,
      );
      const enlisted = [...messageHandlers.values()].flatMap((ofDi) => [
        ...(ofDi.get(channel) ?? []),
      ]);
      // Listeners that are registered in the sending container but were never enlisted are reached
      // this way.
      const own = di
        .injectMany(messageChannelListenerInjectionToken)
        .filter((listener) => listener.channel === channel)
        .map(({ handler }) => handler);

      // The set keeps a handler that is both enlisted and injected from being called twice.
      for (const handler of new Set([...enlisted, ...own])) {
        if (areMessagesParked) {
          // One entry per handler, so a message with two handlers parks two deliveries. A handler
          // enlisted after the send gets none.
          parked.push(async () => handler(copied));
        } else {
          handler(copied);
        }
      }
    };

  const enlistMessageListener =
    (ofDi: Map<Channel, Set<MessageHandler>>) =>
    ({ channel, handler }: MessageChannelListener) => {
      // Looks through every joined container, because a second channel object with the same id
      // would otherwise just never receive anything.
      for (const other of [...messageHandlers.values()].flatMap((ofOther) => [...ofOther.keys()])) {
        if (other.id === channel.id && other !== channel) {
          throw new Error(
            `Tried to register listeners for multiple channels whose id is "${channel.id}" but are different instances, so might have different types`,
          );
        }
      }

      const handlers = ofDi.get(channel) ?? new Set();
      ofDi.set(channel, handlers.add(handler));

      return () => {
        handlers.delete(handler);

        // Dropping the empty entry frees the id for another channel object.
        if (handlers.size === 0) {
          ofDi.delete(channel);
        }
      };
    };

  const enlistRequestListener = ({ channel, handler }: RequestChannelListener) => {
    // Comes before the check by id, which the same channel would also meet, so that each case gets
    // its own message.
    if (requestHandlers.has(channel)) {
      throw new Error(
        `Cannot register multiple request channel listeners for the channel "${channel.id}"`,
      );
    }

    if ([...requestHandlers.keys()].some(({ id }) => id === channel.id)) {
      throw new Error(
        `Cannot have multiple different channels using "${channel.id}" as their channel id`,
      );
    }

    requestHandlers.set(channel, handler);

    return () => requestHandlers.delete(channel);
  };

  const requestWith =
    (getHandler: (channel: Channel) => RequestHandler) =>
    async (channel: Channel, request?: unknown) => {
      const copied = copy(
        request,
        `The argument when requesting from channel "${channel.id}" was not serializable`,
      );

      // The answer is awaited first, since a promise itself can't be cloned. A missing handler
      // rejects the request rather than throwing at the caller.
      return copy(
        await getHandler(channel)(copied),
        `The data returned by the handler for request channel "${channel.id}" was not serializable`,
      );
    };

  const involve = (di: Container, getHandler: (channel: Channel) => RequestHandler) => {
    const ofDi = new Map<Channel, Set<MessageHandler>>();
    messageHandlers.set(di, ofDi);

    substitute(di, sendMessageToChannelInjectionToken, sendFrom(di));
    substitute(di, enlistMessageChannelListenerInjectionToken, enlistMessageListener(ofDi));
    substitute(di, requestFromChannelInjectionToken, requestWith(getHandler) as never);
  };

  const messagePropagation = async (
    wrap: (release: Release) => unknown = invoke,
  ): Promise<void> => {
    // The queue is swapped before delivery. With two parked messages, of which the first makes a
    // handler send a third, this call delivers two and leaves one.
    const released = parked;
    parked = [];

    for (const release of released) {
      await wrap(release);
    }
  };

  return {
    /** Its requests are answered by its own listeners, and those of the windows too. */
    involveMainLikeDi: (di: Container): void => {
      // Looks in the container at each request, so enlisting is not needed for main's own
      // requests.
      involve(di, (channel) => {
        const listener = di
          .injectMany(requestChannelListenerInjectionToken)
          .find((candidate) => candidate.channel === channel);

        if (!listener) {
          throw new Error(
            `Tried to make a request but no listeners for channel "${channel.id}" exists`,
          );
        }

        return listener.handler;
      });
      substitute(di, enlistRequestChannelListenerInjectionToken, enlistRequestListener);
    },

    involveRendererLikeDi: (di: Container): void => {
      involve(di, (channel) => {
        const handler = requestHandlers.get(channel);

        if (!handler) {
          throw new Error(
            `Tried to make a request but no listeners for channel "${channel.id}" was discovered in any DIs`,
          );
        }

        return handler;
      });
      substitute(di, enlistRequestChannelListenerInjectionToken, ({ channel }) => {
        throw new Error(
          `Tried to answer requests of "${channel.id}" in a window, but only the main process does`,
        );
      });
    },

    /** From then on messages wait for `messagePropagation`, or no longer. */
    setAsync: (isAsync: boolean): void => {
      // Switching this off does not deliver what is already parked; that still waits for a
      // propagation.
      areMessagesParked = isAsync;
    },

    /** Delivers what is parked now, one message after another. */
    messagePropagation,

    /** Delivers also what is sent meanwhile. */
    messagePropagationRecursive: async (wrap?: (release: Release) => unknown): Promise<void> => {
      // Ends only after a round in which nothing new was parked, so handlers that keep answering
      // each other keep it running.
      while (parked.length > 0) {
        await messagePropagation(wrap);
      }
    },
  };
};
