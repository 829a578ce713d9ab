/*
 * Sends a request to the application window to run a function and waits for the outcome. Every
 * request gets a random id, under which its callbacks lie in a shared map. The report listener
 * looks the id up there and either puts off the deadline or settles the promise. Whichever comes
 * first of a finished report, a deadline or an abort decides the result, and the entry is then
 * removed.
 */
import {
  type AskAiFunctionOutcome,
  askAiFunctionInvocationCancellationChannel,
  askAiFunctionInvocationReportChannel,
  askAiFunctionInvocationRequestChannel,
} from "#core/ask-ai-functions/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { invokeAskAiFunctionInApplicationWindowInjectionToken } from "../contracts.ts";

/** How long the window may take to begin, and then to tell that it is still there. In milliseconds. */
export const startingInvocationTimeoutMs = 10_000;
/**
 * This limits the silence between two reports and not the whole run, because it starts anew with
 * each report that is not "finished". After reports at 0 and 100 seconds, the invocation is given
 * up at 220 seconds. The page's interval for "running" reports has to stay well below it.
 */
export const lostInvocationTimeoutMs = 120_000;

export const lostInvocationReason =
  "Ostrel lost the function as it ran: its window closed or reloaded before it finished. It may have done part of its work.";

type PendingInvocation = {
  readonly started: () => void;
  readonly finished: (outcome: AskAiFunctionOutcome) => void;
};

/** The invocations that a window has not answered yet, by the ids of their requests. */
export const pendingInvocationsInjectable = make(
  "ask-ai-function-pending-invocations",
  () => new Map<string, PendingInvocation>(),
);

export const invokeInApplicationWindow = provide(
  invokeAskAiFunctionInApplicationWindowInjectionToken,
  (di) => {
    const pending = di.inject(pendingInvocationsInjectable);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);

    return async (invocation, signal) => {
      const requestId = di.inject(getRandomIdInjectionToken)();
      const { promise, resolve } = Promise.withResolvers<AskAiFunctionOutcome | undefined>();
      let timer = setTimeout(() => resolve(undefined), startingInvocationTimeoutMs);

      // The entry is there before the request goes out, so that a report finds it however soon it
      // comes.
      pending.set(requestId, {
        // Called for "started" and for "running" alike. The first call swaps the short deadline
        // for the long one, and later calls renew the long one.
        started: () => {
          clearTimeout(timer);
          timer = setTimeout(
            () => resolve({ outcome: "failed", reason: lostInvocationReason }),
            lostInvocationTimeoutMs,
          );
        },
        finished: resolve,
      });

      sendMessage(askAiFunctionInvocationRequestChannel, { ...invocation, requestId });
      const stopListening =
        signal &&
        onAbort(signal, () => {
          sendMessage(askAiFunctionInvocationCancellationChannel, { requestId });
          // The caller is let go at once, without waiting for the window to confirm. A "finished"
          // report that comes later finds no entry and is dropped.
          resolve(undefined);
        });

      try {
        return await promise;
      } finally {
        // Runs on each way out, so that neither the abort listener, the timer nor the entry
        // outlives the call.
        stopListening?.();
        clearTimeout(timer);
        pending.delete(requestId);
      }
    };
  },
);

export const invocationReportListenerInjectable = getRequestChannelListenerInjectable({
  channel: askAiFunctionInvocationReportChannel,
  getHandler: (di) => {
    const pending = di.inject(pendingInvocationsInjectable);

    return (report) => {
      const invocation = pending.get(report.requestId);

      if (report.status === "finished") {
        invocation?.finished(report.outcome);
      } else {
        invocation?.started();
      }
    };
  },
});
