import type { Reaction } from "mobx";
import { _observerFinalizationRegistry as registry } from "mobx-react-lite";

/** In milliseconds. A drawing that is kept after all observes anew. */
const shortestWait = 10_000;

type Observing = { reaction: Reaction | null };

/** What drawings observe of which nobody knows yet whether they are kept, by their tokens. */
let waiting = new Map<object, Observing>();
let waitingLonger = new Map<object, Observing>();
let isTimed = false;

const endWaiting = () => {
  for (const observing of waitingLonger.values()) {
    observing.reaction?.dispose();
    observing.reaction = null;
  }

  waitingLonger = waiting;
  waiting = new Map();
  isTimed = false;

  if (waitingLonger.size > 0) {
    startTimer();
  }
};

// One for all: each component passes here, and a timer of its own would cost as much as it does.
const startTimer = () => {
  if (!isTimed) {
    isTimed = true;
    setTimeout(endWaiting, shortestWait);
  }
};

/**
 * Ends what a component observes when React throws its drawing away, as it does while something in it waits. By
 * itself the library leaves that to the garbage collection, and watches of clusters stay open for as long.
 */
export const endAbandonedDrawings = (): void => {
  Object.assign(registry, {
    register: (_drawing: object, observing: Observing, token: object) => {
      waiting.set(token, observing);
      startTimer();
    },
    unregister: (token: object) => {
      waiting.delete(token);
      waitingLonger.delete(token);
    },
  });
};
