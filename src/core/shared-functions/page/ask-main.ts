/*
 * Gives a window a function that sends its arguments to main and gives back what main answers. The
 * way decides how: a request that is awaited, a request that blocks, or a stream read through a
 * generator. Each call is packed under a fresh id, and an abort signal found among the arguments
 * is followed for as long as an asynchronous call or a reading lasts.
 */
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { isObject, noop } from "#core/utilities/values/defined.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import { type Answer, callChannel, packCall, streamName, unpackAnswer } from "../calls.ts";
import { askMainInjectionToken, type Way } from "../contracts.ts";

/** Buttons call such functions directly, and what they tell them can't cross. */
const isEvent = (argument: unknown) =>
  argument instanceof Event || (isObject(argument) && "nativeEvent" in argument);

export const askMainInjectable = getInjectable2({
  id: "ask-main",
  injectionToken: askMainInjectionToken,
  consumptions: [
    getRandomIdInjectionToken,
    mainProcessInjectionToken,
    requestFromChannelInjectionToken,
  ],
  instantiate: (di) => {
    const getRandomId = di.inject(getRandomIdInjectionToken)();
    const getMainProcess = di.inject(mainProcessInjectionToken);
    const request = di.inject(requestFromChannelInjectionToken)();

    // Events are taken out and the other arguments move up: `(event, "a")` is sent as `["a"]`.
    const pack = (functionId: string, args: readonly unknown[]) =>
      packCall({ callId: getRandomId(), functionId, args: args.filter((arg) => !isEvent(arg)) });

    const ways: Readonly<Record<Way, (functionId: string) => AnyFunction>> = {
      asynchronous:
        (functionId) =>
        async (...args) => {
          const { packed, signal } = pack(functionId, args);
          // Sent before the signal is listened to, so an abort request can't leave ahead of the
          // call it names. An abort does not settle the call here: main's answer still does.
          const answer = request(callChannel, packed);
          const abort = () => {
            // Should this fail, the call itself fails too.
            request(callChannel, { abort: packed.callId }).catch(noop);
          };
          const stopListening = signal && onAbort(signal, abort);

          try {
            return unpackAnswer(await answer);
          } finally {
            stopListening?.();
          }
        },

      synchronous:
        (functionId) =>
        (...args) =>
          unpackAnswer(
            getMainProcess().requestSynchronously(
              callChannel.id,
              pack(functionId, args).packed,
            ) as Answer,
          ),

      // A generator's body waits for the first `next`, so main hears nothing until someone reads.
      streamed: (functionId) =>
        async function* (...args) {
          const { packed, signal } = pack(functionId, args);
          // The iterator is taken by hand so that an abort can end the very reading that `yield*`
          // passes on. A `break` in the reader's loop reaches it through `yield*` as well.
          const reading = getMainProcess().stream(streamName, packed)[Symbol.asyncIterator]();
          const stopListening = signal && onAbort(signal, () => void reading.return?.());

          try {
            yield* { [Symbol.asyncIterator]: () => reading };
          } finally {
            stopListening?.();
          }
        },
    };

    return (functionId, way) => ways[way](functionId);
  },
});
