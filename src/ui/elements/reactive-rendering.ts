import { Reaction } from "mobx";

/**
 * Follows the observable values that a component reads while it renders, as a store for
 * `useSyncExternalStore`. An observer of MobX does the same, but costs too much for every element.
 */
export type ReactiveRendering = {
  readonly track: <Outcome>(read: () => Outcome) => Outcome;
  /** Another number whenever something changed that was read. */
  readonly getVersion: () => number;
  readonly subscribe: (draw: () => void) => () => void;
};

export const createReactiveRendering = (): ReactiveRendering => {
  let reaction: Reaction | undefined;
  let draw: (() => void) | undefined;
  let version = 0;

  const stop = () => {
    reaction?.dispose();
    reaction = undefined;
    version++;
  };

  const onChange = () => {
    if (draw) {
      version++;
      draw();
    } else {
      // What was rendered has not been shown yet, and may never be.
      stop();
    }
  };

  return {
    track: (read) => {
      let outcome: { readonly value: ReturnType<typeof read> } | undefined;
      let failure: { readonly error: unknown } | undefined;
      reaction ??= new Reaction("element", onChange);

      reaction.track(() => {
        try {
          outcome = { value: read() };
        } catch (error) {
          // MobX would only log it, but it is for the nearest error boundary.
          failure = { error };
        }
      });

      if (!outcome) {
        throw failure?.error;
      }

      return outcome.value;
    },
    getVersion: () => version,
    subscribe: (onVersion) => {
      draw = onVersion;

      return () => {
        draw = undefined;
        stop();
      };
    },
  };
};
