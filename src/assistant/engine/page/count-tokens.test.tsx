/*
 * Runs the real token counter on a text of 300,000 lines while a timer in the same thread measures
 * how long that thread is held up.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { countTokensInjectionToken } from "../contracts.ts";
import { countTokensInjectable } from "./count-tokens.ts";

it("counts a long text while the window goes on, and takes a model's marks for text", async () => {
  const di = createContainer("window");
  di.register(countTokensInjectable);
  // The first count is awaited before the timer starts, so that loading the worker and its
  // encoding is not measured as a pause.
  const countTokens = di.inject(countTokensInjectionToken);
  // Loads what it needs.
  expect(await countTokens("Hello world")).toBe(2);

  let longestPause = 0;
  let last = performance.now();
  // A tick can't run while the thread is busy, so the longest gap between two ticks shows the
  // longest blockage.
  const timer = setInterval(() => {
    longestPause = Math.max(longestPause, performance.now() - last);
    last = performance.now();
  }, 1);
  const counting = Promise.all([
    countTokens("default   web-1   1/1   Running\n".repeat(300_000)),
    countTokens("<|endoftext|>"),
  ]);
  const [ofLongText, ofMark] = await counting;
  clearInterval(timer);

  expect(ofLongText).toBeGreaterThan(1_000_000);
  // Read as a special mark, this text would be a single token; as plain text it takes several.
  expect(ofMark).toBeGreaterThan(1);
  expect(longestPause).toBeLessThan(200);
});
