/*
 * Runs work under a lock that lasts as long as a shared stream stays open, and passes on main's
 * word that all is written. The work begins when the stream first yields, and the abort that
 * follows it ends the stream and with it the lock.
 */
import { provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getSharedStream } from "#core/shared-functions/contracts.ts";
import { untilPersistedChannel } from "./channels.ts";
import { runExclusivelyInjectionToken, untilPersistedInjectionToken } from "./contracts.ts";

export const untilPersistedInjectable = provide(
  untilPersistedInjectionToken,
  (di) => () => di.inject(requestFromChannelInjectionToken)(untilPersistedChannel),
);

/** Yields once this process has the lock. It has it until the signal aborts, or its page is gone. */
export const holdLockInjectable =
  getSharedStream<(workId: string, signal: AbortSignal) => AsyncIterable<true>>("hold-lock");

export const runExclusivelyInjectable = provide(
  runExclusivelyInjectionToken,
  (di) => async (workId, work) => {
    const working = new AbortController();

    for await (const _ of di.inject(holdLockInjectable)(workId, working.signal)) {
      // Aborts when the work fails, too, so that a failure gives the lock back, and still reaches
      // the caller.
      await work().finally(() => working.abort());
    }
  },
);
