/*
 * Checks how windows are recovered from crashes and hangs, with mocks in place of the window's own
 * operations. Each test gets a fresh container with the recovery feature and the test overrides,
 * so no count of crashes passes from one test to the next. The clock is faked, which lets a test
 * move through the five minutes at once. Opening a window returns the mocks beside the listener's
 * methods, through which the tests report troubles.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { MessageBoxOptions } from "#desktop/contracts.ts";
import { asyncFn } from "#testing/async-function.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import { troublesOfWindowInjectionToken } from "./contracts.ts";
import { windowRecoveryFeature } from "./feature.ts";

let di: Container;

const openWindow = (id = "some-window") => {
  const ask =
    asyncFn<(question: MessageBoxOptions, signal: AbortSignal) => Promise<number | undefined>>();
  const reload = vi.fn(async () => {});
  const crashRenderer = vi.fn(async () => {});
  const listen = di.inject(troublesOfWindowInjectionToken);

  return {
    ask,
    reload,
    crashRenderer,
    ...listen({ id, kind: "sub-window", ask, reload, crashRenderer, giveUp: noop }),
  };
};

beforeEach(() => {
  vi.useFakeTimers();
  di = createContainer("main");
  registerFeature(di, windowRecoveryFeature);
  runAllTestUtilityRunnables(di);
});

afterEach(() => {
  vi.useRealTimers();
});

/** Gives how often the window was reloaded. */
const crashTimes = (times: number, id?: string) => {
  // Each call is a new opening with its own mock, so the result counts this opening's reloads
  // alone, while earlier crashes under the same id still weigh in the decision.
  const { renderProcessGone, reload } = openWindow(id);

  // Nothing is awaited here: the handler runs up to its call of reload before it first yields, so
  // the mock has already counted it.
  for (let crash = 0; crash < times; crash += 1) {
    renderProcessGone({ reason: "crashed", exitCode: 5 });
  }

  return reload.mock.calls.length;
};

it("counts the crashes of a window over all its openings, for five minutes", () => {
  const restart = getOverrideOf(di, requestRestartOfAppInSafeModeInjectionToken);

  // 5 and 3 crashes together just reach the limit of 8 for the first id. The other id has a count
  // of its own.
  expect([crashTimes(5), crashTimes(3), crashTimes(8, "another")]).toEqual([5, 3, 8]);
  vi.advanceTimersByTime(5 * 60 * 1000);
  expect(crashTimes(8)).toBe(8);
  expect(restart).not.toHaveBeenCalled();
  // The ninth crash within the period, so a restart is asked for instead of a reload.
  expect(crashTimes(1)).toBe(0);
  expect(restart).toHaveBeenCalledOnce();
});

it("leaves a window down that goes on crashing in safe mode", () => {
  const restart = getOverrideOf(di, requestRestartOfAppInSafeModeInjectionToken);
  di.override(isSafeModeInjectionToken, () => true);

  expect(crashTimes(10)).toBe(8);
  expect(restart).not.toHaveBeenCalled();
});

it("asks again who has waited, while the window goes on hanging", async () => {
  const { ask, unresponsive, stillUnresponsive, crashRenderer } = openWindow();
  unresponsive();
  // While the question is open, waiting time isn't counted, so even a minute brings no second one.
  stillUnresponsive(60_000);
  expect(ask).toHaveBeenCalledOnce();

  await ask.resolve(0);
  stillUnresponsive(29_000);
  expect(ask).toHaveBeenCalledOnce();
  // 29,000 and 1,000 make 30,000, which is just enough to ask again.
  stillUnresponsive(1_000);
  expect(ask).toHaveBeenCalledTimes(2);

  expect(crashRenderer).not.toHaveBeenCalled();
  await ask.resolve(1);
  expect(crashRenderer).toHaveBeenCalledOnce();
});

it("takes the question back when the window answers again", async () => {
  const { ask, unresponsive, responsive, crashRenderer } = openWindow();
  unresponsive();
  responsive();
  expect(ask.mock.calls[0]?.[1].aborted).toBe(true);

  // The user may have been quicker by a moment.
  await ask.resolve(1);
  expect(crashRenderer).not.toHaveBeenCalled();
});

it("goes on asking after a question that failed", async () => {
  const { ask, unresponsive, stillUnresponsive } = openWindow();
  unresponsive();
  await ask.reject(new Error("no window"));
  // A failed question counts as closed, so the next report may ask at once.
  unresponsive();
  expect(ask).toHaveBeenCalledTimes(2);

  await ask.reject(new Error("no window"));
  stillUnresponsive(30_000);
  expect(ask).toHaveBeenCalledTimes(3);
});
