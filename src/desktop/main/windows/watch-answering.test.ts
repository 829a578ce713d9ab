/*
 * Drives the watch with fake timers and a page whose answers the tests settle by hand. The setup
 * runs one interval, so each test starts with a question open and no time waited. From there, two
 * more intervals of five seconds without an answer make the watch tell.
 */
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createEvents } from "../../events.ts";
import { watchAnswering } from "./watch-answering.ts";

const notAnswering = vi.fn();
const answering = vi.fn();
/**
 * The promise behind the latest question; each new `send` replaces it.
 */
let question: PromiseWithResolvers<void>;
let watch: ReturnType<typeof watchAnswering>;
const { on, emit } = createEvents<Record<string, undefined>>();

/** Its page has just been asked for the first time. */
beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  notAnswering.mockReset();
  answering.mockReset();
  const send = () => {
    question = Promise.withResolvers();

    return question.promise;
  };
  watch = watchAnswering({ send, on } as never, { notAnswering, answering });
  onTestFinished(watch.stop);
  vi.advanceTimersByTime(5_000);
});

it("takes no page for hanging because the whole machine stood still", () => {
  // The clock leaps by a minute while just one interval passes, so the watch has counted 5,000 ms
  // and stays quiet until the next one.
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
  // Intervals during the dialog added nothing, so the full ten seconds are counted from its
  // closing.
  vi.advanceTimersByTime(10_000);
  expect(notAnswering).toHaveBeenCalledExactlyOnceWith(10_000);
});

it("tells every ten seconds of a page that hangs, and once when it answers again", async () => {
  await vi.advanceTimersByTimeAsync(25_000);
  // Of the five intervals, the second and the fourth reach 10,000 ms and start the count again;
  // the fifth leaves 5,000 ms.
  expect(notAnswering.mock.calls).toEqual([[10_000], [10_000]]);
  expect(watch.isAnswering()).toBe(false);

  // The first answer ends the hanging, and the interval after it asks again. The second answers a
  // page already known to be well, so it tells nothing.
  for (let answers = 0; answers < 2; answers += 1) {
    question.resolve();
    await vi.advanceTimersByTimeAsync(5_000);
  }

  expect(answering).toHaveBeenCalledOnce();
  expect(watch.isAnswering()).toBe(true);

  // It is asked anew, and has its ten seconds again.
  await vi.advanceTimersByTimeAsync(5_000);
  expect(notAnswering).toHaveBeenCalledTimes(2);
});

it("asks the next page when one has gone that was asked", async () => {
  question.reject(new Error("gone"));
  // The first interval asks anew and the second counts 5,000 ms. Had the failed question stayed
  // open, the count would have reached 10,000 ms here.
  await vi.advanceTimersByTimeAsync(10_000);

  expect(notAnswering).not.toHaveBeenCalled();
});
