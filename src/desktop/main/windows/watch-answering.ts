import type { DevTools } from "../browser/devtools.ts";

const probeEvery = 2_000;
const patience = 5_000;

/**
 * Asks a page again and again whether it still answers, and tells when it does not: every five
 * seconds anew with the time since it was last told, and once when it answers again.
 */
export const watchAnswering = (
  page: DevTools,
  tell: {
    readonly notAnswering: (milliseconds: number) => void;
    readonly answering: () => void;
  },
): (() => void) => {
  let isAnswering = true;
  let isAsked = false;
  let waitingSince = 0;

  const ask = () => {
    isAsked = true;
    waitingSince = performance.now();

    page.send("Runtime.evaluate", { expression: "0" }).then(
      () => {
        isAsked = false;

        if (!isAnswering) {
          isAnswering = true;
          tell.answering();
        }
      },
      () => {
        // The page went away while it was asked; its window tells of that.
        isAsked = false;
      },
    );
  };

  const timer = setInterval(() => {
    const waited = performance.now() - waitingSince;

    if (!isAsked) {
      ask();
    } else if (waited >= patience) {
      isAnswering = false;
      waitingSince = performance.now();
      tell.notAnswering(Math.round(waited));
    }
  }, probeEvery);

  timer.unref();

  return () => clearInterval(timer);
};
