/*
 * Checks with plain numbers where windows open and where open ones are moved to. Two displays lie
 * side by side, and the cases cover missing, outdated and explicit places. No container or desktop
 * is needed, as both functions work only on their arguments.
 */
import { describe, expect, it } from "vitest";
import type { Display } from "#desktop/contracts.ts";
import { getOpeningPlace, resolvePlacement } from "./placing.ts";

/**
 * The work area starts at y 30, so a window at y -10 has to come down to 30 for its title bar to
 * show.
 */
const main: Display = {
  id: 1,
  workArea: { x: 0, y: 30, width: 1000, height: 770 },
  isPrimary: true,
};
/**
 * Begins where the main display ends, and covers x from 1000 to 3000.
 */
const right: Display = {
  id: 2,
  workArea: { x: 1000, y: 0, width: 2000, height: 1200 },
  isPrimary: false,
};
/**
 * The main display comes second on purpose of the first case, which passes only if it is found by
 * isPrimary and not by its position in the list.
 */
const displays = [right, main];
/**
 * Lies on the right display. With both flags set, full screen wins, and maximised shows only when
 * full screen isn't restored.
 */
const kept = {
  bounds: { x: 1100, y: 100, width: 600, height: 500 },
  isMaximized: true,
  isFullScreen: true,
};
const inMain = { x: 100, y: 100, width: 600, height: 500 };

describe("a window opens", () => {
  // Wider than the main display, so the first case is cut to 1000 and lies at x 0. Its height of
  // 570 leaves 200 of 770, which gives y 30 + 100 = 130.
  const options = { defaultWidth: 1200, defaultHeight: 570 };

  // With the right display gone, the kept x of 1100 becomes 1000 - 600 = 400. Placed on display 2
  // with a width of 500, a window lies at x 1000 + 1500 / 2 = 1750 and y 630 / 2 = 315, and the
  // kept size and state are ignored.
  it.each([
    [
      "in the middle of the main display at first, no larger than that",
      {},
      undefined,
      displays,
      { x: 0, y: 130, width: 1000, height: 570 },
      "normal",
    ],
    ["as it was left", {}, kept, displays, kept.bounds, "fullscreen"],
    [
      "as it was left but for full screen",
      { restoresFullScreen: false },
      kept,
      displays,
      kept.bounds,
      "maximized",
    ],
    [
      "in view, when its display has gone",
      {},
      kept,
      [main],
      { ...kept.bounds, x: 400 },
      "fullscreen",
    ],
    [
      "partly outside, when the user left it so",
      {},
      { ...kept, bounds: { ...inMain, x: -300 } },
      displays,
      { ...inMain, x: -300 },
      "fullscreen",
    ],
    [
      "where its title bar shows, when that would lie above the display",
      {},
      { ...kept, bounds: { ...inMain, y: -10 } },
      displays,
      { ...inMain, y: 30 },
      "fullscreen",
    ],
    [
      "at an explicit position in its kept size",
      { position: { x: 10, y: 40 } },
      { ...kept, isFullScreen: false, isMaximized: false },
      displays,
      { ...kept.bounds, x: 10, y: 40 },
      "normal",
    ],
    [
      "where it is placed, whatever was kept",
      { placement: { displayId: 2, bounds: { width: 500 } } },
      kept,
      displays,
      { x: 1750, y: 315, width: 500, height: 570 },
      "normal",
    ],
  ] as const)("%s", (_where, own, place, connected, bounds, state) => {
    expect(getOpeningPlace({ ...options, ...own }, place, connected)).toEqual({ bounds, state });
  });
});

describe("an open window is placed", () => {
  // The middle of display 2 is x 1000 + 1400 / 2 = 1700 and y 700 / 2 = 350. Display 3 doesn't
  // exist, and x 5000 is nearest to the right one, whose edge at 3000 leaves x 2400 for a width of
  // 600.
  it.each([
    ["by a position alone", { bounds: { x: 250 } }, { ...inMain, x: 250 }],
    [
      "in the middle of another display",
      { displayId: 2 },
      { x: 1700, y: 350, width: 600, height: 500 },
    ],
    ["where it is, on its own display", { displayId: 1 }, inMain],
    [
      "on the nearest display, when the named one has gone",
      { displayId: 3, bounds: { x: 5000 } },
      { ...inMain, x: 2400 },
    ],
  ])("%s", (_where, placement, bounds) => {
    // Only the bounds are compared here, not the display that is returned with them.
    expect(resolvePlacement(placement, inMain, displays).bounds).toEqual(bounds);
  });
});
