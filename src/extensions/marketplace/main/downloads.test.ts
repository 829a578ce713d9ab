/*
 * Checks with faked time that each sign of life starts the 30 seconds anew: one comes at 20
 * seconds, so the work still stands at 49 and fails at 50. The work itself never settles.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { withDownloads } from "./downloads.ts";

it("gives up a registry that has sent nothing for 30 seconds", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const tellFailure = vi.fn();
  void withDownloads(0, ({ hear }) => {
    setTimeout(hear, 20_000);

    return new Promise(() => {});
  }).catch(tellFailure);

  await vi.advanceTimersByTimeAsync(49_000);
  expect(tellFailure).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(tellFailure).toHaveBeenCalledExactlyOnceWith(
    new Error("nothing has come from the registry for 30 seconds"),
  );
});
