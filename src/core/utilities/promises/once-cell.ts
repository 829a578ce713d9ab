/** A value that is set once, by whoever has it first, and read by all others. */
export type OnceCell<Value> = {
  readonly get: () => Value;
  readonly initialize: (value: Value) => void;
  readonly waitAndGet: () => Promise<Value>;
  /** Resolves once there is a value. */
  readonly initializationBarrier: Promise<void>;
};

export const createOnceCell = <Value>(name: string): OnceCell<Value> => {
  const { promise: initializationBarrier, resolve } = Promise.withResolvers<void>();
  let state: { readonly value: Value } | undefined;

  const get = () => {
    if (!state) {
      throw new Error(`Tried to access "${name}" before initialization`);
    }

    return state.value;
  };

  return {
    get,
    initialize: (value) => {
      if (state) {
        throw new Error(`Tried to initialize "${name}" more than once`);
      }

      state = { value };
      resolve();
    },
    waitAndGet: () => initializationBarrier.then(get),
    initializationBarrier,
  };
};
