/*
 * Checks that the seat follows the latest page taken: releasing an earlier page leaves the later
 * one reachable, and releasing the last one makes requests reject.
 */
import { expect, it, vi } from "vitest";
import { createPageSeat } from "./page-seat.ts";

it("reaches the next page of a window, also when the one before is gone only later", async () => {
  const { page, take } = createPageSeat(vi.fn());
  const createPage = (answer: string) => ({ request: async () => answer }) as never;
  const leave = take(createPage("first"));
  const leaveNext = take(createPage("next"));

  leave();
  expect(await page.request("name")).toBe("next");

  leaveNext();
  await expect(page.request("name")).rejects.toThrow("shows no page");
});
