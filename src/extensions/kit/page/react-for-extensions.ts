import * as react from "react";

const period = 5_000;
/** No animation draws so often in that time. */
const mostRuns = 2_000;

/**
 * An effect that sets a state each time it runs draws without end. The window does not stand still, but shows
 * nothing any more that has to be loaded first. So it fails instead, as one of a layout does by itself.
 */
const useEffect: typeof react.useEffect = (effect, dependencies) => {
  const runs = react.useRef({ since: 0, count: 0 });

  // Here the trace of the error tells whose component it is.
  if (runs.current.count > mostRuns) {
    throw new Error("An effect sets a state each time it runs, and so draws without end.");
  }

  react.useEffect(() => {
    const now = performance.now();

    if (now - runs.current.since > period) {
      runs.current = { since: now, count: 0 };
    }

    runs.current.count += 1;

    return effect();
  }, dependencies);
};

/** The application's own, which ends what draws without end. */
export const reactForExtensions = { ...react, useEffect };
