import { expect, it, onTestFinished, vi } from "vitest";
import { watchAnswering } from "./watch-answering.ts";

it("takes no page for hanging because the whole machine stood still", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const notAnswering = vi.fn();
  const page = { send: () => new Promise(() => {}) };
  onTestFinished(watchAnswering(page as never, { notAnswering, answering: () => {} }));
  vi.advanceTimersByTime(2_000);

  vi.spyOn(performance, "now").mockReturnValue(60_000);
  vi.advanceTimersByTime(2_000);
  expect(notAnswering).not.toHaveBeenCalled();

  vi.advanceTimersByTime(4_000);
  expect(notAnswering).toHaveBeenCalledExactlyOnceWith(6_000);
});
