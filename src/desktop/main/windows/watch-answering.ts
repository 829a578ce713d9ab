import { releaseAll } from "../../events.ts";
import type { DevTools } from "../browser/devtools.ts";

/** Every question wakes three processes, for each window and for as long as it is open. */
const probeEvery = 5_000;
const patience = 10_000;

type WatchOfPage = {
  readonly isAnswering: () => boolean;
  readonly stop: () => void;
};

/**
 * Asks a page again and again whether it still answers, and tells when it does not: every ten
 * seconds anew with the time since it was last told, and once when it answers again.
 */
export const watchAnswering = (
  page: DevTools,
  tell: {
    readonly notAnswering: (milliseconds: number) => void;
    readonly answering: () => void;
  },
): WatchOfPage => {
  let isAnswering = true;
  let isAsked = false;
  // While the user reads what `alert` or `confirm` says, the page does nothing else.
  let isDialogOpen = false;
  // By our own timer, not by the clock: while the machine stands still, no page can answer.
  let waited = 0;

  const ask = () => {
    isAsked = true;
    waited = 0;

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

  const releases = [
    page.on("Page.javascriptDialogOpening", () => {
      isDialogOpen = true;
    }),
    page.on("Page.javascriptDialogClosed", () => {
      isDialogOpen = false;
    }),
  ];

  const timer = setInterval(() => {
    if (isDialogOpen) {
      return;
    }

    if (!isAsked) {
      ask();
      return;
    }

    waited += probeEvery;

    if (waited >= patience) {
      isAnswering = false;
      tell.notAnswering(waited);
      waited = 0;
    }
  }, probeEvery);

  timer.unref();

  return {
    isAnswering: () => isAnswering && !isDialogOpen,
    stop: () => {
      clearInterval(timer);
      releaseAll(releases);
    },
  };
};
