import { Reaction } from "mobx";
import type { Plugin } from "./plugin.ts";

/**
 * Has an element drawn again when an observable value changes that was read for it. An observer of MobX
 * does so too, but costs as much as the element itself, of which most read nothing.
 */
export type ReactiveRendering = {
  /** What the element's plugins keep for it. */
  readonly states: Map<Plugin, unknown>;
  /** Reads while the element renders. */
  readonly track: <Outcome>(read: () => Outcome) => Outcome;
  /** Whether nothing has changed since. */
  readonly isCurrent: () => boolean;
  /** A reference to the element: values are observed as long as that is in the page. */
  readonly ref: () => () => void;
};

export const createReactiveRendering = (draw: () => void): ReactiveRendering => {
  let reaction: Reaction | undefined;
  let isInPage = false;

  const stop = () => {
    reaction?.dispose();
    reaction = undefined;
  };

  const onChange = () => {
    stop();

    // A rendering that has not reached the page yet may never do so.
    if (isInPage) {
      draw();
    }
  };

  return {
    states: new Map(),
    track: (read) => {
      let outcome: { readonly value: ReturnType<typeof read> } | undefined;
      let failure: unknown;
      stop();
      reaction = new Reaction("element", onChange);

      reaction.track(() => {
        try {
          outcome = { value: read() };
        } catch (error) {
          // MobX would only log it, but it is for the nearest error boundary.
          failure = error;
        }
      });

      if (!outcome) {
        throw failure;
      }

      return outcome.value;
    },
    isCurrent: () => reaction !== undefined,
    ref: () => {
      isInPage = true;

      if (!reaction) {
        draw();
      }

      return () => {
        isInPage = false;
        stop();
      };
    },
  };
};
