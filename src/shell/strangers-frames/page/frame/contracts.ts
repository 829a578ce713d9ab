import type { DrawnArea, FrameReport } from "../messages.ts";

// For our scripts in frames with scripts of strangers. Such a script is a bundle of its own, with little in it.

/** Only our own page can have put the page into a frame. */
const owner = { window: window.parent, origin: location.ancestorOrigins[0] ?? "" };

export const tellOwner = (message: unknown): void =>
  owner.window.postMessage(message, owner.origin);

const report = (told: FrameReport) => tellOwner(told);

/** How far a shadow reaches beyond what throws it. */
const margin = 24;

const findDrawnArea = (): DrawnArea | undefined => {
  const boxes = Array.from(document.body.querySelectorAll<HTMLElement>(":not(script, style)"))
    .filter((element) => {
      const { pointerEvents, opacity } = getComputedStyle(element);

      return pointerEvents !== "none" && opacity !== "0" && element.checkVisibility();
    })
    .map((element) => element.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0);

  return boxes.length === 0
    ? undefined
    : {
        top: Math.min(...boxes.map((box) => box.top)) - margin,
        right: Math.max(...boxes.map((box) => box.right)) + margin,
        bottom: Math.max(...boxes.map((box) => box.bottom)) + margin,
        left: Math.min(...boxes.map((box) => box.left)) - margin,
      };
};

const watchDrawnArea = () => {
  let told = "";

  const look = () => {
    const area = findDrawnArea();

    if (JSON.stringify(area) !== told) {
      told = JSON.stringify(area);
      report({ strangersFrame: "drawn", area });
    }
  };

  new MutationObserver(look).observe(document.body, {
    attributes: true,
    childList: true,
    subtree: true,
  });

  for (const event of ["resize", "load", "transitionend", "animationend"]) {
    window.addEventListener(event, look, true);
  }
};

/** Takes what the window posts, and shows the frame while there is something in it. */
export const startFrame = (onMessage: (message: unknown) => void): void => {
  window.addEventListener("message", ({ source, origin, data }) => {
    if (source === owner.window && origin === owner.origin) {
      onMessage(data);
    }
  });

  // The element of that script comes next.
  window.addEventListener(
    "error",
    ({ target }) => {
      if ((target as Element | null)?.id === "strangers-script") {
        report({ strangersFrame: "script-failed" });
      }
    },
    true,
  );

  watchDrawnArea();
  report({ strangersFrame: "listening" });
};
