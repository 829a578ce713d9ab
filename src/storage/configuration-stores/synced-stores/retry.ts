const attempts = 60;
const longestPause = 1_000;

/** Calls until it succeeds, for about a minute. What is final fails at once. */
export const retry = async <Value>(
  call: () => Promise<Value>,
  isFinal: (error: unknown) => boolean = () => false,
): Promise<Value> => {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await call();
    } catch (error) {
      if (attempt === attempts || isFinal(error)) {
        throw error;
      }

      const pause = Math.min(10 * 2 ** attempt, longestPause);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
};
