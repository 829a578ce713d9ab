import type { Disposer } from "#core/utilities/values/types.ts";

/** Something that is done again and again while it runs. */
export type Interval = {
  /** With `runNow`, the first time comes at once. */
  readonly start: (runNow?: boolean) => void;
  readonly stop: () => void;
  readonly restart: (runNow?: boolean) => void;
  readonly isRunning: () => boolean;
};

/** `onTick` is told how often it has been called since the last start. */
export const interval =
  (dependencies: {
    readonly setControlledInterval: (callback: () => void, milliseconds: number) => Disposer;
  }) =>
  (seconds: number, onTick: (count: number) => void, startNow = false): Interval => {
    let count = 0;
    let running: Disposer | undefined;

    const tick = () => {
      count += 1;
      onTick(count);
    };

    const start = (runNow = false) => {
      if (running) {
        return;
      }

      running = dependencies.setControlledInterval(tick, seconds * 1_000);

      if (runNow) {
        tick();
      }
    };

    const stop = () => {
      count = 0;
      running?.();
      running = undefined;
    };

    if (startNow) {
      start();
    }

    return {
      start,
      stop,
      restart: (runNow) => {
        stop();
        start(runNow);
      },
      isRunning: () => running !== undefined,
    };
  };
