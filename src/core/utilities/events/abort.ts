import { formatDuration } from "#core/utilities/texts/durations.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** Runs the callback once the signal aborts, at once if it has. */
export const onAbort = (signal: AbortSignal, callback: () => void): Disposer => {
  if (signal.aborted) {
    callback();

    return noop;
  }

  const listener = () => callback();
  signal.addEventListener("abort", listener, { once: true });

  return () => signal.removeEventListener("abort", listener);
};

/** Lets the controller abort with the signal, for the same reason. */
export const chainSignal = (controller: AbortController, signal?: AbortSignal): void => {
  if (signal) {
    const stopListening = onAbort(signal, () => controller.abort(signal.reason));

    // The signal may outlive many controllers.
    onAbort(controller.signal, stopListening);
  }
};

/** A promise for races that rejects with the abort: `Promise.race([answer, rejectPromiseBy(signal)])`. */
export const rejectPromiseBy = (signal: AbortSignal): Promise<never> =>
  new Promise((_, reject) => {
    onAbort(signal, () => reject(signal.reason));
  });

/**
 * Lets a controller abort when the time is up:
 *
 *     setTimeoutFor({ setControlledTimeout })(new AbortController(), 15_000).signal
 */
export const setTimeoutFor =
  (dependencies: {
    readonly setControlledTimeout: (callback: () => void, milliseconds: number) => Disposer;
  }) =>
  (controller: AbortController, milliseconds: number): AbortController => {
    const cancel = dependencies.setControlledTimeout(
      () => controller.abort(`Operation timed out: timeout ${formatDuration(milliseconds)}`),
      milliseconds,
    );

    onAbort(controller.signal, cancel);

    return controller;
  };
