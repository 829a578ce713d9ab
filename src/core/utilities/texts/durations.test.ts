/*
 * Runs each duration through both the compact and the spaced form. The rows sit on or near the
 * limits where the compact form drops a unit, such as 2 minutes, 10 minutes and 8 days.
 */
import { expect, it } from "vitest";
import { formatDuration } from "./durations.ts";

const second = 1_000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

// 730 days are still short of two years of 365.2425 days, about 730.49, so "2y" first appears half
// a day later.
it.each([
  [-5, "0s", "0s"],
  [0, "0s", "0s"],
  [15 * second, "15s", "15s"],
  [2 * minute - 1, "119s", "119s"],
  [2 * minute, "2m", "2m"],
  [125 * second, "2m5s", "2m 5s"],
  [599 * second, "9m59s", "9m 59s"],
  [10 * minute + 5 * second, "10m", "10m 5s"],
  [hour, "60m", "60m"],
  [3 * hour + 5 * minute + second, "3h5m", "3h 5m"],
  [30 * hour + 7 * minute, "30h", "30h 7m"],
  [2 * day + 5 * hour + 9 * minute, "2d5h", "2d 5h 9m"],
  [8 * day + 5 * hour, "8d", "8d 5h"],
  [100 * day + 3 * hour, "100d", "100d 3h"],
  [730 * day, "730d", "730d"],
  [730 * day + 12 * hour, "2y", "2y 12h"],
  [731 * day + minute, "2y1d", "2y 1d 1m"],
  [3_000 * day, "8y", "8y 80d"],
])("writes %i ms as %s, spaced as %s", (milliseconds, compact, spaced) => {
  expect(formatDuration(milliseconds)).toBe(compact);
  expect(formatDuration(milliseconds, false)).toBe(spaced);
});
