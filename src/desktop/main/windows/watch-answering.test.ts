import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createEvents } from "../../events.ts";
import { watchAnswering } from "./watch-answering.ts";

const notAnswering = vi.fn();
const { on, emit } = createEvents<Record<string, undefined>>();

/** Its page has just been asked for the first time. */
beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  notAnswering.mockReset();
  const page = { send: () => new Promise(() => {}), on };
  onTestFinished(watchAnswering(page as never, { notAnswering, answering: () => {} }).stop);
  vi.advanceTimersByTime(5_000);
});

it("takes no page for hanging because the whole machine stood still", () => {
  vi.spyOn(performance, "now").mockReturnValue(60_000);
  vi.advanceTimersByTime(5_000);
  expect(notAnswering).not.toHaveBeenCalled();

  vi.advanceTimersByTime(5_000);
  expect(notAnswering).toHaveBeenCalledExactlyOnceWith(10_000);
});

it("takes no page for hanging that waits for the user to close a dialog of its own", () => {
  emit("Page.javascriptDialogOpening", undefined);
  vi.advanceTimersByTime(60_000);
  expect(notAnswering).not.toHaveBeenCalled();

  emit("Page.javascriptDialogClosed", undefined);
  vi.advanceTimersByTime(10_000);
  expect(notAnswering).toHaveBeenCalledExactlyOnceWith(10_000);
});
