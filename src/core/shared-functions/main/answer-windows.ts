/*
 * Runs in main the implementation that a window asks for by its id, and hands back what it gives.
 * Calls with one answer come through a request channel, streams through the desktop's stream
 * service, and both go through `run`. A call that is under way is kept by its call id, so that a
 * later request on the same channel can abort it. Streams need no such entry, since their signal
 * is handed in with them.
 */
import {
  beforeApplicationIsLoadingInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  type RequestChannelListener,
  requestChannelListenerInjectionToken,
} from "#core/messaging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { type Call, callChannel, packAnswer, streamName, unpackArguments } from "../calls.ts";
import { implementationInjectionToken } from "../contracts.ts";

const run = (di: Di, call: Call, signal: AbortSignal) =>
  di.inject(implementationInjectionToken.for(call.functionId))(...unpackArguments(call, signal));

export const answerCallsInjectable = getInjectable({
  id: "answer-calls-of-windows",
  injectionToken: requestChannelListenerInjectionToken,
  instantiate: (di) => {
    const running = new Map<string, AbortController>();

    const answer = async (
      request: Call | { readonly abort: string },
      untilSenderGoes?: AbortSignal,
    ) => {
      if ("abort" in request) {
        // An id that is not in the map is passed over, as when the call has ended before its abort
        // arrives.
        running.get(request.abort)?.abort();

        return packAnswer(undefined);
      }

      const controller = new AbortController();
      // Entered before anything is awaited, so an abort request that follows right after the call
      // finds its controller.
      running.set(request.callId, controller);
      const stopListening =
        untilSenderGoes && onAbort(untilSenderGoes, () => controller.abort(untilSenderGoes.reason));

      try {
        // Without this `await` the entry would be deleted while the call still runs. A lookup that
        // throws also ends in `finally`.
        return packAnswer(await run(di, request, controller.signal));
      } finally {
        stopListening?.();
        running.delete(request.callId);
      }
    };

    return { channel: callChannel, handler: answer as RequestChannelListener["handler"] };
  },
});

/** Answers the streams of a name, until the function that it gives is called. */
export const onStreamInjectable = make(
  "on-stream",
  (di) => di.inject(desktopInjectionToken).services.onStream,
);

export const answerStreams = getTemporalStartableStoppable({
  id: "answer-streams-of-windows",
  getStartAndGetStopper: (di) => () =>
    di.inject(onStreamInjectable)(
      streamName,
      (call, _window, signal) => run(di, call as Call, signal) as AsyncIterable<unknown>,
    ),
  whenToStart: beforeApplicationIsLoadingInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
