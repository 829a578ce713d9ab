import { runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import {
  putAsideInjectable,
  removeFileIfExistsInjectable,
  removePathSyncInjectable,
  writeJsonFileInjectable,
  writeJsonFileSyncInjectable,
} from "#storage/file-system/contracts.ts";
import { sealedValuesInjectable } from "./sealed-values.ts";
import type { StoredValue } from "./stored-values.ts";

export const onExitOfProcessInjectable = getInjectable({
  id: "on-exit-of-process",
  causesSideEffects: true,
  instantiate: () => (callback: () => void) => void process.once("exit", callback),
});

const delayOfNextTry = 10_000;

/** All files of values have one. */
const nameOfProblem = "persisted-state";

/** A new one for each change: that is how a change is noticed while the file is being written. */
type ReadValue = () => StoredValue;

/**
 * Gives the function that writes a value to its file, or removes the file when there is no value. Each
 * file is written at once, and again once that is done if the value has changed meanwhile. What can't be
 * written, as on a full disk, is tried again.
 */
export const createValueWriterInjectable = make(
  "create-value-writer",
  (di) => (knownPaths: Iterable<string>) => {
    const logError = di.inject(logErrorInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
    const problems = di.inject(fileProblemsInjectionToken);
    const putAside = di.inject(putAsideInjectable);
    const writeFile = di.inject(writeJsonFileInjectable);
    const writeFileSync = di.inject(writeJsonFileSyncInjectable);
    const removeFile = di.inject(removeFileIfExistsInjectable);
    const removeFileSync = di.inject(removePathSyncInjectable);
    const { seal, sealNow } = di.inject(sealedValuesInjectable);
    const ownPaths = new Set(knownPaths);
    const unwritten = new Map<string, ReadValue | undefined>();
    const writing = new Map<string, Promise<void>>();
    const failed = new Set<string>();
    let isNextTryPlanned = false;

    const tellFailure = (path: string, error: unknown) => {
      logError(`[PERSISTED-STATE]: Could not write "${path}"`, error);
      failed.add(path);
      const reason = formatUnknownError(error);
      runInAction(() =>
        problems.set(
          nameOfProblem,
          `What you change can't be saved: ${reason}. Ostrel goes on trying.`,
        ),
      );
    };

    const tellSuccess = (path: string) => {
      if (failed.delete(path) && failed.size === 0) {
        runInAction(() => problems.delete(nameOfProblem));
      }
    };

    const makeRoom = async (path: string) => {
      const room = ownPaths.has(path) ? result.ok() : await putAside(path);

      if (room.isOk) {
        ownPaths.add(path);
      }

      return room;
    };

    const writeOrRemove = async (path: string, read: ReadValue | undefined) => {
      const room = await makeRoom(path);

      if (!room.isOk) {
        return room;
      }

      // Without a keyring, secrets are in it as they are.
      return read
        ? writeFile(path, await seal(read()), { space: 0, mode: 0o600 })
        : removeFile(path);
    };

    const writeLatest = async (path: string) => {
      while (unwritten.has(path)) {
        const read = unwritten.get(path);
        const written = await writeOrRemove(path, read);

        if (!written.isOk) {
          tellFailure(path, written.error);
          planNextTry();

          break;
        }

        tellSuccess(path);

        if (unwritten.get(path) === read) {
          unwritten.delete(path);
        }
      }

      // In the same turn as the last look at what is unwritten, or a change in between would be left out.
      writing.delete(path);
    };

    const start = (path: string) => {
      if (!writing.has(path)) {
        writing.set(path, writeLatest(path));
      }
    };

    const planNextTry = () => {
      if (!isNextTryPlanned) {
        isNextTryPlanned = true;
        setControlledTimeout(() => {
          isNextTryPlanned = false;
          unwritten.keys().forEach(start);
        }, delayOfNextTry);
      }
    };

    const untilWritten = async () => {
      while (writing.size > 0) {
        await Promise.all(writing.values());
      }
    };

    di.inject(involveInGracefulCloseOfApplicationInjectionToken)(
      "write-persisted-state",
      untilWritten,
    );

    // What changes while the application closes, or just before the process is ended.
    di.inject(onExitOfProcessInjectable)(() => {
      for (const [path, read] of unwritten) {
        void makeRoom(path);
        read ? writeFileSync(path, sealNow(read()), { space: 0 }) : removeFileSync(path);
      }
    });

    return {
      write: (path: string, read: ReadValue | undefined) => {
        unwritten.set(path, read);
        start(path);
      },

      /** Moves a file aside that holds nothing of this run. */
      setAside: makeRoom,

      /** Lets a file be written that was known, but could not be read at first. */
      takeOver: (path: string) => ownPaths.add(path),

      /** Keeps what a file holds from being written over. */
      giveUp: (path: string) => ownPaths.delete(path),

      /** Resolves once all is written that has changed, or has failed to be. */
      untilWritten,
    };
  },
);
