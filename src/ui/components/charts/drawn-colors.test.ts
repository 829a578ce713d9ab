/*
 * Checks both sides of `getDrawnColor`: colours too near to the background are moved until they
 * stand out, and others come back untouched.
 */
import { expect, it } from "vitest";
import { getContrast } from "#testing/contrast.ts";
import { getDrawnColor } from "./drawn-colors.ts";

const toChannels = (color: string) =>
  [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));

it.each([
  ["dark", "#1e2124", "#032b4d"],
  ["dark", "#1e2124", "#000000"],
  ["light", "#ffffff", "#fff73d"],
  ["light", "#ffffff", "#ffffff"],
] as const)("shows in the %s theme, on %s, also a series of %s", (type, background, color) => {
  // White in the light theme, for one, is drawn as "#a6a6a6".
  const drawn = getDrawnColor(color, { type });

  expect(getContrast(toChannels(drawn), toChannels(background))).toBeGreaterThan(2);
});

it("leaves colours that can be seen as they are", () => {
  // The capital letters show that the text itself is returned, as computed colours have small
  // ones.
  expect(getDrawnColor("#3D90CE", { type: "dark" })).toBe("#3D90CE");
  expect(getDrawnColor("#032b4d", { type: "light" })).toBe("#032b4d");
});
