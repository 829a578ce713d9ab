import { uptime } from "node:os";

/** Two clocks in milliseconds, of which only one goes on while the machine sleeps. */
type SleepClocks = { readonly always: () => number; readonly awake: () => number };

/** Unlike the time of day, the uptime is never set anew. */
const systemClocks: SleepClocks = {
  always: () => uptime() * 1_000,
  awake: () => performance.now(),
};

/**
 * Tells when the machine has resumed from sleep, and answers how to stop that. Only Linux has a
 * clock that stands still meanwhile: elsewhere nothing is ever told.
 */
export const onResume = (listener: () => void, clocks = systemClocks): (() => void) => {
  const timeAsleep = () => clocks.always() - clocks.awake();
  let lastSeen = timeAsleep();

  const timer = setInterval(() => {
    const now = timeAsleep();
    const hasSlept = now - lastSeen > 1_000;
    lastSeen = now;

    if (hasSlept) {
      listener();
    }
  }, 5_000);
  timer.unref();

  return () => clearInterval(timer);
};
