/**
 * A decorator that remembers what a function gave for the keys that were asked for last. All that it
 * decorates share one cache. Promises are remembered as such, also those that reject, but what is
 * empty or zero is asked for again.
 *
 *     decorate(fetchPage, withLruCacheFor({ getKey: (url: string) => url, maxCacheSize: 20 }))
 */
export const withLruCacheFor = <Known extends readonly unknown[]>(options: {
  readonly getKey: (...args: Known) => unknown;
  readonly maxCacheSize: number;
}) => {
  // A map keeps the order in which keys were set: the first is the one that was used least recently.
  const cache = new Map<unknown, unknown>();

  const remember = (key: unknown, outcome: unknown) => {
    cache.delete(key);
    cache.set(key, outcome);

    if (cache.size > options.maxCacheSize) {
      cache.delete(cache.keys().next().value);
    }
  };

  return <Given extends Known, Outcome>(toBeDecorated: (...args: Given) => Outcome) =>
    (...args: Given): Outcome => {
      const key = options.getKey(...args);
      const outcome = (cache.get(key) || toBeDecorated(...args)) as Outcome;
      remember(key, outcome);

      return outcome;
    };
};
