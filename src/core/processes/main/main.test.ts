/*
 * Runs the main process feature in a container whose shell operations are fakes, and checks the
 * order in which things happen. The fakes, the phases registered through `during` and the log all
 * push into one `events` list, so that list shows what came before what. Each test registers its
 * phases first and calls `start` afterwards. Failures are provoked in a phase, or by calling the
 * listener for uncaught errors by hand.
 */
import { setImmediate } from "node:timers/promises";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  beforeElectronIsReadyInjectionToken,
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
  whenReadyInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { requestChannelListenerInjectionToken } from "#core/messaging/contracts.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { applicationHasLoadedChannel } from "../contracts.ts";
import { startMainProcessInjectionToken } from "./contracts.ts";
import { applicationFeatureForElectronMain } from "./feature.ts";
import { processEnvironmentInjectable } from "./tell-windows-when-loaded.ts";

/**
 * The keys double as the texts that `during` pushes into `events`.
 */
const phases = {
  beforeReady: beforeElectronIsReadyInjectionToken,
  beforeLoading: beforeApplicationIsLoadingInjectionToken,
  load: onLoadOfApplicationInjectionToken,
  afterLoading: afterApplicationIsLoadedInjectionToken,
  closing: onClosingOfApplicationInjectionToken,
};

describe("the main process", () => {
  let di: Container;
  let events: string[];
  let start: () => Promise<void>;
  // Made once for the whole suite and not reset in `beforeEach`: the LANG that one test adds stays
  // for the tests after it.
  const environment: Record<string, string> = { HOME: "/home/anna" };

  // Registers a runnable for a phase. Its name is pushed before `run` is called, so a phase that
  // throws still leaves its mark.
  const during = (phase: keyof typeof phases, run: () => unknown = () => {}) =>
    di.register(
      getInjectable({
        id: `during-${phase}`,
        injectionToken: phases[phase],
        instantiate: () => ({
          run: () => {
            events.push(phase);

            return run();
          },
        }),
      }),
    );

  const fail = () => {
    throw new Error("no space left");
  };

  beforeEach(() => {
    di = createContainer("main");
    registerFeature(di, applicationFeatureForElectronMain);
    // Comes before the overrides below, so that `environment` takes the place of the empty object
    // from substitutes.ts.
    runAllTestUtilityRunnables(di);
    events = [];

    di.register(
      getInjectable({
        id: "when-ready",
        injectionToken: whenReadyInjectable,
        instantiate: () => async () => {
          events.push("waits for the shell");
          // Takes a real turn of the event loop. A start that did not wait would get its next
          // event in before "shell is ready".
          await setImmediate();
          events.push("shell is ready");
        },
      }),
      getInjectable({
        id: "show-error-popup",
        injectionToken: showErrorPopupInjectable,
        instantiate: () => async (title, content) => {
          events.push(`${title}: ${content}`);
          // The popup takes a turn too, so closing too early would show in the order of events.
          await setImmediate();
        },
      }),
      getInjectable({
        id: "force-app-exit",
        injectionToken: forceAppExitInjectable,
        instantiate: () => () => events.push("exit"),
      }),
    );
    di.override(logErrorInjectionToken, () => (message) => events.push(message));
    di.override(processEnvironmentInjectable, () => environment);
    // Injects only when called, after a test has registered its phases.
    start = () => di.inject(startMainProcessInjectionToken)();
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it("does what must come first before it waits for the shell, and then starts", async () => {
    during("beforeReady");
    during("beforeLoading");

    // Not awaited on purpose: the phase before the shell is ready has to run within the call
    // itself, before any promise settles.
    const started = start();
    expect(events).toEqual(["beforeReady", "waits for the shell"]);

    await started;
    expect(events.slice(2)).toEqual(["shell is ready", "beforeLoading"]);
  });

  it("answers windows once it has loaded, with a copy of its environment by then", async () => {
    const { promise, resolve } = Promise.withResolvers<void>();
    // Keeps loading under way until the test calls `resolve`.
    during("load", () => promise);
    const listener = di
      .injectMany(requestChannelListenerInjectionToken)
      .find(({ channel }) => channel === applicationHasLoadedChannel);
    // The window asks before main has even started, and its question has to stay open until
    // loading is over.
    const answer = listener?.handler(undefined) as Promise<{ environment: typeof environment }>;
    void answer.then(() => events.push("answered"));

    const started = start();
    // One turn lets the shell become ready, the next gives an answer that came too early the time
    // to show up.
    await setImmediate();
    await setImmediate();
    expect(events).not.toContain("answered");

    // Set while main is still loading, so the answer has it only when the copy is made after the
    // wait.
    environment.LANG = "en";
    resolve();
    const answered = await answer;
    expect(answered).toEqual({ environment: { HOME: "/home/anna", LANG: "en" } });

    // Writing to the answer must not reach the environment of main.
    answered.environment.HOME = "/tmp";
    expect(environment.HOME).toBe("/home/anna");
    await started;
  });

  it.each(["beforeReady", "load"] as const)(
    "tells the user, closes and ends when it fails in the phase %s",
    async (phase) => {
      during(phase, fail);
      during("afterLoading");
      during("closing", async () => {
        // Closing takes a turn, so "exit" after "closed" proves that the end waits for it.
        await setImmediate();
        events.push("closed");
      });
      await start();

      // Only the tail is compared, since the two phases differ in what precedes it: a failure in
      // `load` comes after the wait for the shell, one in `beforeReady` does not.
      expect(events.slice(-5)).toEqual([
        "[APPLICATION]: Starting failed",
        "Ostrel Error: no space left",
        "closing",
        "closed",
        "exit",
      ]);
      expect(events).not.toContain("afterLoading");
    },
  );

  // The start is given 10 seconds after an uncaught error. Loading for 3,600,000 ms goes far
  // beyond that, so the error ends the start; loading for 1,000 ms is done in time, and the later
  // rejection finds the race already decided.
  it.each([
    ["closes and ends with an error that nothing caught, when it never loads", 3_600_000, "exit"],
    [
      "goes on after an error that nothing caught, when it loads all the same",
      1_000,
      "afterLoading",
    ],
  ])("%s", async (_what, loadingTime, end) => {
    // `setImmediate` stays real, because the fakes for the shell and the popup wait for it.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    during("load", () => new Promise((resolve) => setTimeout(resolve, loadingTime)));
    during("afterLoading");
    during("closing");
    const started = start();
    // The newest listener is the one that `start` has just added. It is called directly, as
    // emitting the event would also reach the listeners of the test runner.
    const [listener] = process.listeners("uncaughtException").slice(-1);
    listener?.(new Error("no space left"), "uncaughtException");

    const passSecond = async () => {
      // Goes on by one second per poll, so the 10 seconds of patience take ten polls, with real
      // turns in between for the promises.
      await vi.advanceTimersByTimeAsync(1_000);

      return events;
    };
    await expect.poll(passSecond, { interval: 1 }).toContain(end);
    await started;

    // The popup and the closing belong to the failed start alone; a start that finishes must show
    // neither.
    expect(events.includes("Ostrel Error: no space left")).toBe(end === "exit");
    expect(events.includes("closing")).toBe(end === "exit");
  });

  it("goes on when something fails after it has loaded", async () => {
    during("afterLoading", fail);
    await start();

    // The log entry is the last event: no popup, no closing and no exit follow once the
    // application has loaded.
    expect(events.slice(-2)).toEqual(["afterLoading", "[APPLICATION]: Starting failed"]);
  });

  it("closes its application as the user quits", async () => {
    during("closing");
    await start();
    // Runs the quit phase directly, in place of a user who quits the shell.
    await di.inject(runManyInjectionToken)(onQuitOfBackEndInjectionToken)();

    expect(events).toContain("closing");
  });
});
