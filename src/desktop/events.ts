/** Ends what the function that gave it has begun. */
export type Release = () => void;

export const releaseAll = (releases: Iterable<Release>): void => {
  for (const release of releases) {
    release();
  }
};

/** Things that happen, by name, and whoever wants to know of them. */
export type Events<Payloads> = {
  readonly on: <Name extends keyof Payloads>(
    name: Name,
    listener: (payload: Payloads[Name]) => void,
  ) => Release;
  readonly emit: <Name extends keyof Payloads>(name: Name, payload: Payloads[Name]) => void;
};

export const createEvents = <Payloads>(): Events<Payloads> => {
  const listeners = new Map<keyof Payloads, Set<(payload: never) => void>>();

  return {
    on: (name, listener) => {
      const own = (payload: Payloads[typeof name]) => listener(payload);
      const ofName = listeners.get(name) ?? new Set();
      listeners.set(name, ofName.add(own));

      return () => {
        ofName.delete(own);
      };
    },
    emit: (name, payload) => {
      for (const listener of [...(listeners.get(name) ?? [])]) {
        try {
          listener(payload as never);
        } catch (error) {
          // One listener's failure is its own: the others still hear, and it is told as any uncaught error.
          queueMicrotask(() => {
            throw error;
          });
        }
      }
    },
  };
};
