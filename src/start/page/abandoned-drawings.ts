import type { Reaction } from "mobx";
import { _observerFinalizationRegistry as registry } from "mobx-react-lite";

/** In milliseconds. A drawing that is kept after all observes anew. */
const longestWait = 10_000;

const timers = new Map<unknown, ReturnType<typeof setTimeout>>();

/**
 * Ends what a component observes when React throws its drawing away, as it does while something in it waits. By
 * itself the library leaves that to the garbage collection, and watches of clusters stay open for as long.
 */
export const endAbandonedDrawings = (): void => {
  Object.assign(registry, {
    register: (
      _drawing: object,
      observing: { reaction: Reaction | null },
      // There as long as nobody knows whether the drawing is kept.
      token: object,
    ) => {
      clearTimeout(timers.get(token));
      timers.set(
        token,
        setTimeout(() => {
          timers.delete(token);
          observing.reaction?.dispose();
          observing.reaction = null;
        }, longestWait),
      );
    },
    unregister: (token: object) => {
      clearTimeout(timers.get(token));
      timers.delete(token);
    },
  });
};
