/*
 * Checks that faked time moves only when advanced, and that the real clock is back once the test
 * has finished.
 */
import { expect, it } from "vitest";
import { advanceFakeTime, getPromiseStatus, useFakeTime } from "./time.ts";

it("moves only as a test wants it", async () => {
  useFakeTime();
  const minute = new Promise((resolve) => setTimeout(resolve, 60_000));

  await advanceFakeTime(59_999);
  expect(await getPromiseStatus(minute)).toEqual({ fulfilled: false });
  await advanceFakeTime(1);
  expect(await getPromiseStatus(minute)).toEqual({ fulfilled: true });
  // 59,999 ms and 1 ms after 07:28:00 make exactly one minute.
  expect(new Date().toISOString()).toBe("2015-10-21T07:29:00.000Z");
});

// Has to follow the test that fakes the time.
it("goes on by itself in the next test", async () => {
  const before = Date.now();
  await new Promise((resolve) => setTimeout(resolve, 5));

  expect(Date.now()).toBeGreaterThan(before);
});
