import type { AnyFunction, Disposer } from "#core/utilities/values/types.ts";

type EventArguments = Readonly<Record<string, readonly unknown[]>>;

type AddListener<Events extends EventArguments> = <Name extends keyof Events>(
  name: Name,
  listener: (...args: Events[Name]) => unknown,
) => Disposer;

/** Tells listeners of events, each of which has a name and arguments of its own. */
export type TypedEventEmitter<Events extends EventArguments> = {
  /** Calls the listeners in the order in which they were added. */
  readonly emit: <Name extends keyof Events>(name: Name, ...args: Events[Name]) => void;
  readonly on: AddListener<Events>;
  readonly once: AddListener<Events>;
  readonly removeListener: <Name extends keyof Events>(
    name: Name,
    listener: (...args: Events[Name]) => unknown,
  ) => void;
};

type Added = {
  readonly name: unknown;
  readonly listener: AnyFunction;
  readonly isOnce: boolean;
};

/** `createTypedEventEmitter<{ "pod-added": [pod: Pod] }>()` */
export const createTypedEventEmitter = <
  Events extends EventArguments,
>(): TypedEventEmitter<Events> => {
  const allAdded = new Set<Added>();

  const addFor =
    (isOnce: boolean): AddListener<Events> =>
    (name, listener) => {
      const added = { name, listener, isOnce };
      allAdded.add(added);

      return () => allAdded.delete(added);
    };

  return {
    on: addFor(false),
    once: addFor(true),

    removeListener: (name, listener) => {
      for (const added of allAdded) {
        if (added.name === name && added.listener === listener) {
          allAdded.delete(added);
        }
      }
    },

    emit: (name, ...args) => {
      for (const added of [...allAdded].filter((each) => each.name === name)) {
        if (added.isOnce) {
          allAdded.delete(added);
        }

        try {
          added.listener(...args);
        } catch (error) {
          // The other listeners still hear, and the error is told as any that nobody catches.
          queueMicrotask(() => {
            throw error;
          });
        }
      }
    },
  };
};

/** Listens to an emitter, or to a platform's event target, until the returned function is called. */
export const addEventListener: {
  <Events extends EventArguments, Name extends keyof Events>(
    emitter: TypedEventEmitter<Events>,
    name: Name,
    listener: (...args: Events[Name]) => unknown,
  ): Disposer;
  (target: EventTarget, type: string, listener: (event: Event) => unknown): Disposer;
} = (
  target: EventTarget | TypedEventEmitter<EventArguments>,
  name: string,
  listener: AnyFunction,
): Disposer => {
  if ("emit" in target) {
    return target.on(name, listener);
  }

  target.addEventListener(name, listener);

  return () => target.removeEventListener(name, listener);
};

/** As `addEventListener`, for the next event only. */
export const addEventListenerOnce = <Events extends EventArguments, Name extends keyof Events>(
  emitter: TypedEventEmitter<Events>,
  name: Name,
  listener: (...args: Events[Name]) => unknown,
): Disposer => emitter.once(name, listener);
