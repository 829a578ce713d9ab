import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getSharedStream } from "#core/shared-functions/contracts.ts";
import { untilPersistedChannel } from "./channels.ts";
import { runExclusivelyInjectionToken, untilPersistedInjectionToken } from "./contracts.ts";

export const untilPersistedInjectable = getInjectable({
  id: "until-persisted",
  injectionToken: untilPersistedInjectionToken,
  instantiate: (di) => () => di.inject(requestFromChannelInjectionToken)(untilPersistedChannel),
});

/** Yields once this process has the lock. It has it until the signal aborts, or its page is gone. */
export const holdLockInjectable =
  getSharedStream<(workId: string, signal: AbortSignal) => AsyncIterable<true>>("hold-lock");

export const runExclusivelyInjectable = getInjectable({
  id: "run-exclusively",
  injectionToken: runExclusivelyInjectionToken,
  instantiate: (di) => async (workId, work) => {
    const working = new AbortController();

    for await (const _ of di.inject(holdLockInjectable)(workId, working.signal)) {
      await work().finally(() => working.abort());
    }
  },
});
