import { comparer, reaction } from "mobx";
import type { LoadedStore } from "./sides.ts";

const pauseBetweenChanges = 100;
const pauseAfterFailure = 1_000;

/**
 * Calls `handOver` now, and after every change of the store: at once, as a crash would lose the change. Only
 * changes that come quickly are handed over together. What fails is tried again until it succeeds.
 */
export const keepHandingOver = (
  { read, logger }: Pick<LoadedStore, "read" | "logger">,
  handOver: () => void,
): { readonly flush: () => void; readonly stop: () => void } => {
  /** For the next handing over, or for the end of the pause after one. */
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Whether the store has changed since, or could not be handed over. */
  let isDue = false;
  let hasFailed = false;

  const flush = () => {
    clearTimeout(timer);
    isDue = false;

    try {
      handOver();
      hasFailed = false;
    } catch (error) {
      if (!hasFailed) {
        logger.error("could not save the latest changes, and goes on trying", error);
      }

      hasFailed = true;
      isDue = true;
    }

    timer = setTimeout(endPause, hasFailed ? pauseAfterFailure : pauseBetweenChanges);
  };

  const endPause = () => {
    timer = undefined;

    if (isDue) {
      flush();
    }
  };

  const stopFollowing = reaction(
    read,
    () => {
      isDue = true;
      timer ??= setTimeout(flush);
    },
    { equals: comparer.structural },
  );
  flush();

  return {
    flush,
    stop: () => {
      stopFollowing();
      flush();
      clearTimeout(timer);
    },
  };
};
