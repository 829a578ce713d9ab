/*
 * Checks the texts written for moments and for times to come, and the conversion between time
 * zones, through a container with the feature registered. Time is faked and starts at the same
 * moment in each test, so it moves only when a test advances it. The moments are given in UTC,
 * while the expected texts show the clocks of the zone that they were converted to.
 */
import { autorun } from "mobx";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  convertToTimeZoneInjectionToken,
  formatAsExactTimeInjectionToken,
  formatAsRelativeTimeInjectionToken,
  getTimeZoneOffsetInjectionToken,
} from "./contracts.ts";
import { timeUtilitiesFeature } from "./feature.ts";

// In Berlin, summer time begins on this day. In Auckland it is already the next.
const now = Date.parse("2027-03-28T12:00:00Z");

let di: Container;

beforeEach(() => {
  vi.useFakeTimers({ now });
  di = createContainer("test");
  registerFeature(di, timeUtilitiesFeature);
});

afterEach(() => {
  vi.useRealTimers();
});

// Days end at the midnight of the zone, not of UTC. This day in Berlin has only 23 hours: it
// starts at 23:00 UTC, still at +01:00, and ends at 22:00 UTC, by then at +02:00.
it.each([
  ["2027-03-28T13:05:00Z", "Europe/Berlin", "Today at 3:05 PM"],
  ["2027-03-27T23:00:00Z", "Europe/Berlin", "Today at 12:00 AM"],
  ["2027-03-28T21:59:00Z", "Europe/Berlin", "Today at 11:59 PM"],
  ["2027-03-28T22:00:00Z", "Europe/Berlin", "Tomorrow at 12:00 AM"],
  ["2027-03-29T21:59:00Z", "Europe/Berlin", "Tomorrow at 11:59 PM"],
  ["2027-03-29T22:00:00Z", "Europe/Berlin", "30/03/2027 at 12:00 AM"],
  ["2027-03-27T22:59:00Z", "Europe/Berlin", "27/03/2027 at 11:59 PM"],
  ["2027-03-28T13:05:00Z", "Pacific/Auckland", "Today at 2:05 AM"],
])("writes %s in %s as %s", (time, timeZone, text) => {
  const moment = di.inject(convertToTimeZoneInjectionToken)(time, timeZone);

  expect(di.inject(formatAsExactTimeInjectionToken)(moment)).toBe(text);
});

const second = 1_000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

// Units are rounded down. Seconds are dropped from one hour on, and minutes from one day on.
it.each([
  [-1, "N/A"],
  [0, "N/A"],
  [500, "In less than 1 second"],
  [second, "In 1 second"],
  [minute, "In 1 minute"],
  [90 * second, "In 1 minute 30 seconds"],
  [hour, "In about 1 hour"],
  [hour + 5 * minute + 7 * second, "In about 1 hour 5 minutes"],
  [day, "In about 1 day"],
  [day + 5 * minute, "In about 1 day"],
  [2 * day + 3 * hour, "In about 2 days 3 hours"],
])("writes %i ms ahead as %s", (milliseconds, text) => {
  expect(di.inject(formatAsRelativeTimeInjectionToken)(now + milliseconds)).toBe(text);
});

it("counts down for observers, and is right for others", async () => {
  const format = di.inject(formatAsRelativeTimeInjectionToken);
  const texts: string[] = [];
  expect(format(undefined)).toBe("N/A");

  const stop = autorun(() => texts.push(format(now + 3 * second)));
  await vi.advanceTimersByTimeAsync(2 * second);
  stop();
  expect(texts).toEqual(["In 3 seconds", "In 2 seconds", "In 1 second"]);

  // Nobody observes the clock during this hour, so the text is right only if the time is read
  // anew: 2 hours less the 1 hour and 2 seconds that have passed.
  await vi.advanceTimersByTimeAsync(hour);
  expect(format(now + 2 * hour)).toBe("In 59 minutes 58 seconds");
});

it("knows time zones", () => {
  const getOffset = di.inject(getTimeZoneOffsetInjectionToken);
  const convert = di.inject(convertToTimeZoneInjectionToken);
  const inAuckland = convert(now, "Pacific/Auckland");

  expect(["UTC", "Europe/Berlin", "Asia/Kolkata"].map(getOffset)).toEqual([
    "+00:00",
    "+02:00",
    "+05:30",
  ]);
  // Without a time zone the moment is shown by the clocks of this computer, even if it was given
  // in Auckland time.
  expect(convert(inAuckland).format()).toBe(convert(now).format());
  expect(convert(inAuckland, "Asia/Kolkata").format("YYYY-MM-DD HH:mm")).toBe("2027-03-28 17:30");
});
