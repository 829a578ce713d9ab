/*
 * Tests that a key press ends the waiting.
 */
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { watchWhetherUserWaits } from "./is-user-waiting.ts";

it("knows whether the user has done something else meanwhile", async () => {
  // Two watchers, because asking one also stops it.
  const [first, second] = [watchWhetherUserWaits(), watchWhetherUserWaits()];
  expect(first()).toBe(true);

  await userEvent.keyboard("a");
  expect(second()).toBe(false);
});
