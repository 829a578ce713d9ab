/*
 * Lets one caller at a time hold the lock for a work id, on a mutex per id, until its signal
 * aborts.
 */
import { Mutex } from "es-toolkit";
import { implement } from "#core/shared-functions/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { holdLockInjectable } from "../exclusive-work.ts";

export const holdLockImplementation = implement(holdLockInjectable, () => {
  const locks = new Map<string, Mutex>();

  return async function* (workId, signal) {
    const lock = getOrInsertWith(locks, workId, () => new Mutex());
    await lock.acquire();

    try {
      // Tells the caller that it is its turn. Should it stop iterating here, the finally block
      // still releases the lock.
      yield true;
      await new Promise<void>((resolve) => {
        onAbort(signal, resolve);
      });
    } finally {
      lock.release();
    }
  };
});
