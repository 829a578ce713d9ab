import type { Disposer } from "#core/utilities/values/types.ts";
import { createLiveValue } from "./live-value.ts";
import type { Source, Subscribable } from "./types.ts";

type Options<Value> = {
  readonly name: string;
  readonly source: Source<Value>;
  readonly gracePeriodMs: number;
  readonly setTimer: (callback: () => void, milliseconds: number) => Disposer;
};

/**
 * Keeps a source running while there are subscriptions, and for the grace period after the last one. Those
 * that nobody has claimed by the grace period after the latest one are dropped: a view that subscribes while
 * it is drawn may never be shown.
 */
export const createSubscribable = <Value>({
  name,
  source,
  gracePeriodMs,
  setTimer,
}: Options<Value>): Subscribable<Value> => {
  const liveValue = createLiveValue(name, source);
  const claimed = new Set<symbol>();
  const unclaimed = new Set<symbol>();
  let cancelEnd: Disposer | undefined;
  let cancelSweep: Disposer | undefined;

  const isLive = () => claimed.size + unclaimed.size > 0;

  const endLater = () => {
    if (isLive() || cancelEnd) {
      return;
    }

    cancelEnd = setTimer(() => {
      cancelEnd = undefined;
      liveValue.end();
    }, gracePeriodMs);
  };

  const sweepLater = () => {
    cancelSweep?.();
    cancelSweep = setTimer(() => {
      unclaimed.clear();
      endLater();
    }, gracePeriodMs);
  };

  const keepAlive = () => {
    cancelEnd?.();
    cancelEnd = undefined;

    return liveValue.ensureValue();
  };

  return {
    isLive,
    subscribe: () => {
      const token = Symbol(name);
      unclaimed.add(token);
      sweepLater();

      return {
        value: keepAlive(),
        claim: () => {
          unclaimed.delete(token);
          claimed.add(token);
          keepAlive();
        },
        refresh: () => {
          if (claimed.has(token) || unclaimed.has(token)) {
            liveValue.refresh();
          }
        },
        dispose: () => {
          if (claimed.delete(token) || unclaimed.delete(token)) {
            endLater();
          }
        },
      };
    },
  };
};
