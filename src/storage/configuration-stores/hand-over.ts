import { comparer, reaction } from "mobx";
import type { LoadedStore } from "./sides.ts";

const pauseBetweenChanges = 100;
const pauseAfterFailure = 1_000;

/**
 * Calls `handOver` now, and soon after every change of the store. Changes that come quickly are handed
 * over together. What fails is tried again until it succeeds.
 */
export const keepHandingOver = (
  { read, logger }: Pick<LoadedStore, "read" | "logger">,
  handOver: () => void,
): { readonly flush: () => void; readonly stop: () => void } => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasFailed = false;

  const handOverIn = (milliseconds: number) => {
    timer ??= setTimeout(flush, milliseconds);
  };

  const flush = () => {
    clearTimeout(timer);
    timer = undefined;

    try {
      handOver();
      hasFailed = false;
    } catch (error) {
      if (!hasFailed) {
        logger.error("could not save the latest changes, and goes on trying", error);
      }

      hasFailed = true;
      handOverIn(pauseAfterFailure);
    }
  };

  const stopFollowing = reaction(read, () => handOverIn(pauseBetweenChanges), {
    equals: comparer.structural,
  });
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
