import type { Bounds, Display } from "./contracts.ts";

type Size = Pick<Bounds, "width" | "height">;

/** Bounds that may have no position yet. */
export type WantedBounds = Size & Partial<Bounds>;

export const isPositioned = (bounds: WantedBounds): bounds is Bounds =>
  bounds.x !== undefined && bounds.y !== undefined;

const sharedLength = (start: number, length: number, otherStart: number, otherLength: number) =>
  Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart);

/** The area that two rectangles share; below zero the further they are apart. */
const closeness = (one: Bounds, other: Bounds) => {
  const width = sharedLength(one.x, one.width, other.x, other.width);
  const height = sharedLength(one.y, one.height, other.y, other.height);

  return width > 0 && height > 0
    ? width * height
    : -Math.hypot(Math.min(width, 0), Math.min(height, 0));
};

/**
 * Room for the frame that a window manager draws around a page. The browser tells nothing of it: bounds are those of
 * the page alone. The title bars of common desktops are 18 to 37 pixels high.
 */
const frame = { top: 40, side: 6, bottom: 6 };

/** What a window's frame leaves to its page in an area. */
export const withoutFrame = ({ x, y, width, height }: Bounds): Bounds => ({
  x: x + frame.side,
  y: y + frame.top,
  width: width - 2 * frame.side,
  height: height - frame.top - frame.bottom,
});

/** How much of a title bar, in each direction, the user needs to drag it. */
const grip = 10;

/** Whether the user reaches the title bar, which lies above the page. */
export const canBeDragged = ({ x, y, width }: Bounds, displays: readonly Display[]): boolean =>
  displays.some(
    ({ workArea }) =>
      sharedLength(x, width, workArea.x, workArea.width) >= grip &&
      sharedLength(y - grip, grip, workArea.y - frame.top, workArea.height + frame.top) >= grip,
  );

/** The display that most of a window lies on, else the nearest. Without a position it is the main one. */
export const findDisplay = (
  bounds: WantedBounds,
  displays: readonly Display[],
): Display | undefined =>
  isPositioned(bounds)
    ? displays.toSorted(
        (one, other) => closeness(bounds, other.workArea) - closeness(bounds, one.workArea),
      )[0]
    : (displays.find(({ isPrimary }) => isPrimary) ?? displays[0]);

/** Moves a window that begins or ends outside a display to the nearest place inside, no larger than that. */
export const fitInto = (
  { workArea }: Display,
  { x, y, width: wantedWidth, height: wantedHeight }: WantedBounds,
): Bounds => {
  const width = Math.min(wantedWidth, workArea.width);
  const height = Math.min(wantedHeight, workArea.height);
  const freeWidth = workArea.width - width;
  const freeHeight = workArea.height - height;
  const within = (value: number, start: number, free: number) =>
    Math.round(Math.min(Math.max(value, start), start + free));

  return {
    x: within(x ?? workArea.x + freeWidth / 2, workArea.x, freeWidth),
    y: within(y ?? workArea.y + freeHeight / 2, workArea.y, freeHeight),
    width,
    height,
  };
};
