/** Waits for a store to be ready, but not for ever: then the caller goes on with what it has. */
export const awaitInitializationOrTimeout = async (
  initialization: Promise<unknown>,
  options: {
    readonly delay: (milliseconds: number, signal: AbortSignal) => Promise<unknown>;
    readonly logWarning: (message: string) => void;
    readonly timeoutMs: number;
    readonly context: string;
    readonly storageName: string;
  },
): Promise<void> => {
  const { delay, logWarning, timeoutMs, context, storageName } = options;
  const waiting = new AbortController();

  try {
    const isLate = await Promise.race([
      initialization.then(() => false),
      delay(timeoutMs, waiting.signal).then(() => true),
    ]);

    if (isLate) {
      logWarning(
        `[${context}]: ${storageName} did not initialize within ${timeoutMs}ms; proceeding with defaults.`,
      );
    }
  } finally {
    waiting.abort();
  }
};
