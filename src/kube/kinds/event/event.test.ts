/*
 * Checks that events from older and newer recorders give the same last time, and that searching
 * covers the message, the reason and the object concerned.
 */
import { expect, it } from "vitest";
import { KubeEvent } from "./event.ts";

/**
 * An hour apart, so that a result taken from the wrong field shows.
 */
const [first, last] = ["2027-01-05T19:05:09.123456Z", "2027-01-05T20:05:09.123456Z"];

it.each([
  ["an older recorder", { lastTimestamp: last, eventTime: null }],
  ["a newer one, of something that has happened once", { lastTimestamp: null, eventTime: last }],
  [
    "a newer one, of something that happens again and again",
    { lastTimestamp: null, eventTime: first, series: { count: 3, lastObservedTime: last } },
  ],
])("knows when an event was last seen by %s", (_, times) => {
  // In the third case `eventTime` holds the first occurrence, so the series has to win over it.
  expect(new KubeEvent({ metadata: { name: "some" }, ...times }).getLastTimestamp()).toBe(last);
});

it("is found by what it says and what it is about", () => {
  const event = new KubeEvent({
    metadata: { name: "web.1a2b", namespace: "shop" },
    involvedObject: { kind: "Pod", name: "web" },
    message: "Back-off pulling image",
    reason: "BackOff",
  });

  // Other fields and any order are allowed; only the presence of these four is asserted.
  expect(event.getSearchFields()).toEqual(
    expect.arrayContaining(["shop", "Back-off pulling image", "BackOff", "Pod: web"]),
  );
});
