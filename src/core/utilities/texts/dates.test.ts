/*
 * Checks that one moment, however it is given, reads the same in a fixed time zone, and that
 * formats kept between calls don't outlive a change of zone.
 */
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { formatLocalDate, timeZoneOfDates } from "./dates.ts";

beforeAll(() => {
  // Texts without an offset are read in the local zone, so the expected results hold only with
  // this one.
  vi.stubEnv("TZ", "America/New_York");
});

afterAll(() => {
  vi.unstubAllEnvs();
});

const afternoon = "Jan 05, 2027, 2:05:09 PM EST";

it.each([
  [new Date("2027-01-05T19:05:09Z"), afternoon],
  [Date.parse("2027-01-05T19:05:09Z"), afternoon],
  ["2027-01-05 14:05:09.123456789", afternoon],
  ["2027-01-05T14:05:09", afternoon],
  ["2027-01-05T19:05:09.123456789Z", afternoon],
  ["2027-01-05T21:05:09+02:00", afternoon],
  ["2027-01-05 21:05:09.123456789 +0200 EET", afternoon],
  ["2027-01-05", "Jan 05, 2027, 12:00:00 AM EST"],
  ["not a date", "--"],
  ["", "--"],
  [Number.NaN, "--"],
  [undefined as never, "--"],
])("writes %j as %s", (date, text) => {
  // Some versions of the locale data put a narrow no-break space before "PM".
  expect(formatLocalDate(date, "en-US").replaceAll("\u202f", " ")).toBe(text);
});

it("writes for the locale", () => {
  expect(formatLocalDate("2027-01-05 14:05:09", "de-DE")).toMatch(/^05\. Jan\.? 2027, 14:05:09/);
});

it("follows the reader to another time zone", () => {
  // Fills the store of formats under the first zone; without this call, a stale format could not
  // show up below.
  formatLocalDate(0, "en-US");
  vi.stubEnv("TZ", "Asia/Tokyo");

  expect(formatLocalDate(0, "en-US")).toContain("9:00:00");

  timeZoneOfDates.set("Asia/Kolkata");
  // The box is shared by the whole module, so a zone left in it would reach later tests.
  onTestFinished(() => timeZoneOfDates.set(undefined));
  expect(formatLocalDate(0, "en-US")).toContain("5:30:00");
});
