import { once } from "es-toolkit";

const ellipsis = "…";

let canvas: CanvasRenderingContext2D | null = null;

/** How much room the browser leaves between the ellipsis and what follows, since no further letter fits. */
const getGap = (element: HTMLElement): number => {
  const whole = element.firstElementChild;
  const { start = "", end = "" } = element.dataset;

  if (!whole || whole.scrollWidth <= whole.clientWidth) {
    return 0;
  }

  canvas ??= document.createElement("canvas").getContext("2d");

  if (!canvas) {
    return 0;
  }

  canvas.font = getComputedStyle(element).font;
  const widthOf = (text: string) => canvas?.measureText(text).width ?? 0;
  const room = element.clientWidth - widthOf(end);
  let [fitting, tooLong] = [0, start.length];

  while (tooLong - fitting > 1) {
    const middle = Math.floor((fitting + tooLong) / 2);

    if (widthOf(start.slice(0, middle) + ellipsis) <= room) {
      fitting = middle;
    } else {
      tooLong = middle;
    }
  }

  return Math.max(0, room - widthOf(start.slice(0, fitting) + ellipsis));
};

/** One for all, since lists have hundreds of names. */
const getObserver = once(
  () =>
    new ResizeObserver((entries) => {
      const gaps = entries.map(({ target }) => getGap(target as HTMLElement));

      entries.forEach(({ target }, index) => {
        (target as HTMLElement).style.setProperty("--gap", `${-(gaps[index] ?? 0)}px`);
      });
    }),
);

/** Lets the end of a text that is cut in its middle follow right after the ellipsis. */
export const closeGap = (element: HTMLElement | null): (() => void) | undefined => {
  if (!element) {
    return undefined;
  }

  getObserver().observe(element);

  return () => getObserver().unobserve(element);
};
