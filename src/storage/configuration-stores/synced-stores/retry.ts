import { retry } from "es-toolkit";

/** Calls until it succeeds, for about a minute. What is final fails at once. */
export const retryForAMinute = <Value>(
  call: () => Promise<Value>,
  isFinal: (error: unknown) => boolean = () => false,
): Promise<Value> =>
  retry(call, {
    retries: 60,
    delay: (attempts) => Math.min(20 * 2 ** attempts, 1_000),
    shouldRetry: (error) => !isFinal(error),
  });
