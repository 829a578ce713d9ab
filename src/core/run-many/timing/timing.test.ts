/*
 * Checks the reports that the timing feature logs, with a clock that moves only when a runnable
 * moves it. Log messages go to a list and are compared as whole texts, including the padding of
 * the table. That makes the times exact without any real waiting.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Runnable } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import {
  type Log,
  logErrorInjectionToken,
  logInfoInjectionToken,
} from "#core/logging/contracts.ts";
import { runManyInjectionToken } from "../contracts.ts";
import { runManyPerformanceLoggingFeature } from "./feature.ts";
import { getCurrentMillisecondsInjectable } from "./with-timing.ts";

const morningInjectionToken = getInjectionToken<Runnable>({ id: "morning" });

describe("the timing of runs", () => {
  let di: Container;
  let logged: string[];
  let time: number;

  beforeEach(() => {
    di = createContainer("some-container");
    registerFeature(di, runManyPerformanceLoggingFeature);
    logged = [];
    // Not 0, so that a report of the clock's value in place of a difference would show.
    time = 1_000;
    di.override(logInfoInjectionToken, () => (message) => logged.push(message));
    di.override(getCurrentMillisecondsInjectable, () => () => time);
  });

  const getRunnable = (id: string, run: () => unknown, runAfter: Runnable["runAfter"] = []) =>
    getInjectable({
      id,
      injectionToken: morningInjectionToken,
      instantiate: () => ({ run, runAfter }),
    });

  // Stands for work that takes this long: the clock jumps when the runnable runs.
  const takeMilliseconds = (milliseconds: number) => () => {
    time += milliseconds;
  };

  it("logs how long each runnable took, the slowest first, and which came too late", async () => {
    di.register(
      getRunnable("wash", takeMilliseconds(5)),
      getRunnable("eat", takeMilliseconds(30.123)),
      getRunnable("dress", async () => {
        takeMilliseconds(12)();
        // Registered after the run has taken its list, so it is not run. The report reads the list
        // anew and shows it without an outcome, as 0 ms. The total is 5 + 30.123 + 12 = 47.123,
        // rounded to 47.12.
        di.register(getRunnable("read", () => {}));
      }),
    );
    await di.inject(runManyInjectionToken)(morningInjectionToken)();

    expect(logged).toEqual([
      `Running runnables for "morning" took 47.12 ms.

Individual runnables took:
- eat  \t30.12 ms
- dress\t12 ms   
- wash \t5 ms    
- read \t0 ms    `,
    ]);
  });

  it("tells once of what a later run of the same moment does not do again", async () => {
    di.register(getRunnable("wash", takeMilliseconds(5)));
    await di.inject(runManyInjectionToken)(morningInjectionToken)();
    di.register(getRunnable("eat", takeMilliseconds(30)));
    // Only eat runs now, as wash was already executed for the same parameter. The old outcome of
    // wash is still in the profile, but was marked when the first report was logged.
    await di.inject(runManyInjectionToken)(morningInjectionToken)();

    expect(logged[1]).toContain("eat");
    expect(logged[1]).not.toContain("wash");
  });

  it("tells what failed, and what could not run for it", async () => {
    const eat = getRunnable("eat", () => {
      takeMilliseconds(30)();
      throw new Error("no bread");
    });
    // wash takes 5 ms and eat fails after 30, which makes 35 in all. brush-teeth waits for eat and
    // never starts, so it is pending and has no time.
    di.register(
      getRunnable("wash", takeMilliseconds(5)),
      eat,
      getRunnable("brush-teeth", () => {}, eat),
    );

    await expect(di.inject(runManyInjectionToken)(morningInjectionToken)()).rejects.toThrow(
      "no bread",
    );
    expect(logged).toEqual([
      `Running runnables for "morning" failed in 35 ms.

Individual runnables took:
- (REJECTED)\teat        \t30 ms
- (RESOLVED)\twash       \t5 ms 
- (PENDING) \tbrush-teeth`,
    ]);
  });

  it("lets a run succeed also when what came meanwhile can't be made", async () => {
    const logError = vi.fn<Log>();
    di.override(logErrorInjectionToken, () => logError);
    const error = new Error("no glasses");
    const read = getInjectable({
      id: "read",
      injectionToken: morningInjectionToken,
      instantiate: () => {
        throw error;
      },
    });
    // read is registered while dress runs, too late for this run. It is first made for the report,
    // and that is where its error arises.
    di.register(getRunnable("dress", async () => di.register(read)));

    await di.inject(runManyInjectionToken)(morningInjectionToken)();

    // The error reaches the log once, and the awaited run above has still resolved.
    expect(logError).toHaveBeenCalledExactlyOnceWith(expect.any(String), error);
  });
});
