import { Semaphore } from "es-toolkit";

/**
 * Lets only so many calls run at once, over all functions that are wrapped with it. The others wait
 * for their turn:
 *
 *     const readLimited = withConcurrencyLimit(5)(readFile);
 */
export const withConcurrencyLimit = (limit: number) => {
  if (limit !== Number.POSITIVE_INFINITY && !(Number.isInteger(limit) && limit >= 1)) {
    throw new TypeError(`Expected a limit of 1 or more calls, got ${limit}`);
  }

  const places = new Semaphore(limit);

  return <Arguments extends readonly unknown[], Outcome>(
    toBeLimited: (...args: Arguments) => Outcome,
  ) =>
    async (...args: Arguments): Promise<Awaited<Outcome>> => {
      await places.acquire();

      try {
        return await toBeLimited(...args);
      } finally {
        places.release();
      }
    };
};
