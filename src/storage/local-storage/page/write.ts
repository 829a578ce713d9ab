/*
 * Writes changed lists to their files while the application window runs. Lists mark their paths in
 * `unwritten`. A loop wakes on the first mark, writes everything marked and pauses, so that quick
 * changes share the next write. On closing, the loop ends with a last write that the graceful
 * close waits for, and if the page is about to go, the same write is started without waiting.
 */
import { runInAction, when } from "mobx";
import {
  handOverBeforeUnloadInjectionToken,
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logErrorInjectionToken, logSillyInjectionToken } from "#core/logging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { writeFileAtomicallyInjectable } from "#storage/file-system/contracts.ts";
import { localStorageInjectable } from "./stored-values.ts";

/**
 * Writes what has changed since, and answers whether all went well. Everything is on its way to main when
 * the function returns.
 */
export const writeLocalStorageInjectable = getInjectable({
  id: "write-local-storage",
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    const localStorage = di.inject(localStorageInjectable);
    const logError = di.inject(logErrorInjectionToken);
    const logSilly = di.inject(logSillyInjectionToken);
    const writeFile = di.inject(writeFileAtomicallyInjectable);

    return async () => {
      const { valuesByPath, unwritten } = localStorage.get();
      const toWrite = [...unwritten];
      // Cleared before anything is awaited, so that a change made during the writing marks its
      // path anew and isn't lost.
      runInAction(() => unwritten.clear());

      // Each callback runs up to its first `await` at once, so all texts have been made and sent
      // before this line waits.
      const outcomes = await Promise.all(
        toWrite.map(async ([path, { featureId, storageKey }]) => {
          const what = `for "${featureId}"'s storage "${storageKey}"`;
          const text = json.stringify(valuesByPath.get(path));

          if (!text.isOk) {
            logError(`Failed to serialize data for updating file ${what}`, text.error);

            // Another try would end the same.
            return true;
          }

          const written = await writeFile(path, text.value);

          if (written.isOk) {
            logSilly(`Updated data file ${what}`);
          } else {
            logError(`Failed to write data file ${what}`, written.error);
            // Only the path is marked again. The next try takes the value that is current then, so
            // an older text can't replace a newer one.
            runInAction(() => unwritten.set(path, { featureId, storageKey }));
          }

          return written.isOk;
        }),
      );

      return !outcomes.includes(false);
    };
  },
});

/**
 * Counted from the end of a write: a change 200 ms later waits for the remaining 800 ms.
 */
const pause = 1_000;
const pauseAfterFailure = 10_000;

export const localStorageUpdates = getTemporalStartableStoppable({
  id: "local-storage-updates",
  tags: [applicationWindowOnly],
  getStartAndGetStopper: (di) => {
    const delay = di.inject(delayInjectionToken);
    const write = di.inject(writeLocalStorageInjectable);

    const writeUntil = async (signal: AbortSignal) => {
      const { unwritten } = di.inject(localStorageInjectable).get();

      // An abort also ends the waiting below. Its rejection is swallowed, and the write that
      // follows finds whatever is left.
      while (!signal.aborted) {
        // At once, as a crash would lose the change. Only those that come quickly wait for each other.
        await when(() => unwritten.size > 0, { signal }).catch(noop);
        const isWritten = await write();
        // After a failure, new changes wait for the longer pause too, and go out with the repeated
        // ones.
        await delay(isWritten ? pause : pauseAfterFailure, signal);
      }

      // Takes the changes that came in during the pause that the closing cut short.
      await write();
    };

    return () => {
      const stopping = new AbortController();
      const ended = writeUntil(stopping.signal).catch(unlessConnectionEnded);
      // Registered at the start, so that the closing knows of the loop. `ended` settles only after
      // the last write.
      di.inject(involveInGracefulCloseOfApplicationInjectionToken)(
        "local-storage-updates",
        () => ended,
      );

      return () => stopping.abort();
    };
  },
  // It is loaded in the phase before.
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});

export const handOverLocalStorageInjectable = getInjectable({
  id: "hand-over-local-storage",
  injectionToken: handOverBeforeUnloadInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    const write = di.inject(writeLocalStorageInjectable);

    // The page may be gone before an answer comes, so nothing waits for it. It is enough that the
    // texts are sent before this returns.
    return () => void write().catch(unlessConnectionEnded);
  },
});
