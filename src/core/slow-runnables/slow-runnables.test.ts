/*
 * Runs a single runnable under a faked clock and looks at what is told of it. Warnings and
 * telemetry events land in the same array, so one comparison shows their content, their order and
 * that neither comes twice. `runFor` registers a runnable that lasts the given time and moves the
 * clock one minute on.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Runnable } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { runManyInjectionToken, runManySyncInjectionToken } from "#core/run-many/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { runManyOfSlowRunnablesFeature } from "./feature.ts";

const morningInjectionToken = getInjectionToken<Runnable>({ id: "morning" });

describe("a runnable", () => {
  let di: Container;
  let told: unknown[];

  beforeEach(() => {
    vi.useFakeTimers();
    di = createContainer("some-container");
    // The threshold is marked as causing side effects, and these tests need the real one of 20
    // seconds. With the hour that the substitutes set, nothing here would count as slow.
    di.permitSideEffects();
    registerFeature(di, runManyOfSlowRunnablesFeature);
    told = [];
    di.override(logWarningInjectionToken, () => (message) => told.push(message));
    di.register(provide(sendTelemetryEventInjectionToken, async () => (event) => told.push(event)));
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  const runFor = async (milliseconds: number) => {
    di.register(
      getInjectable({
        id: "eat",
        injectionToken: morningInjectionToken,
        instantiate: () => ({
          run: () => new Promise((resolve) => setTimeout(resolve, milliseconds)),
        }),
      }),
    );
    const run = di.inject(runManyInjectionToken)(morningInjectionToken)();
    // The clock has to move before the run is awaited: with faked timers the runnable can't end by
    // itself. A minute is past both the threshold and the longest runnable here.
    await vi.advanceTimersByTimeAsync(60_000);
    await run;
  };

  it("is told of once when it takes too long, and still finishes", async () => {
    await runFor(50_000);

    expect(told).toEqual([
      'Slow runnable encountered: "eat" (morning)',
      {
        name: "performance-warning",
        action: "slow-runnable-encountered",
        userInteraction: false,
        params: { runnable: "eat", run: "morning" },
      },
    ]);
  });

  it("is left alone when it is done in time", async () => {
    // One millisecond short of the 20,000 of the threshold. The minute that `runFor` lets pass
    // would also bring out a timer that was not cancelled.
    await runFor(19_999);

    expect(told).toEqual([]);
  });

  it("still fails a synchronous run, and is not told of then", async () => {
    di.register(
      getInjectable({
        id: "eat",
        injectionToken: morningInjectionToken,
        instantiate: () => ({
          run: () => {
            throw new Error("no bread");
          },
        }),
      }),
    );

    expect(di.inject(runManySyncInjectionToken)(morningInjectionToken)).toThrow("no bread");
    // Lets the threshold go by, to show that the failure has cancelled the timer.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(told).toEqual([]);
  });
});
