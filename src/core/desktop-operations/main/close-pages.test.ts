/*
 * Checks with fake timers how long closing waits for pages, up to the exact millisecond.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { closeApplicationsOfPages } from "./contracts.ts";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

const getPage = (request: () => Promise<unknown>) => ({ request });
const finishAfter = (milliseconds: number) => () =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));
/**
 * Rejects instead of throwing at once, and a rejected request counts as finished.
 */
const fail = async () => {
  throw new Error("not started yet");
};

// Pages are asked all at once, so 3 s and 2 s end after 3 s, not 5 s.
it.each([
  {
    title: "all have finished",
    requests: [finishAfter(3_000), fail, finishAfter(2_000)],
    end: 3_000,
  },
  { title: "5 s are over", requests: [finishAfter(10_000), finishAfter(10_000)], end: 5_000 },
])("waits for pages until $title", async ({ requests, end }) => {
  let isDone = false;
  void closeApplicationsOfPages(requests.map(getPage)).then(() => {
    isDone = true;
  });

  await vi.advanceTimersByTimeAsync(end - 1);
  expect(isDone).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(isDone).toBe(true);
});
