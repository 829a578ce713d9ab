/*
 * Runs a patient clock together with `asyncComputed`, to show that ticks during a slow request do
 * not start another, and that the held-back tick does so afterwards.
 */
import { autorun, computed, observable, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { asyncComputed } from "./async-computed.ts";
import { createPatientClock } from "./patient-clock.ts";

it("lets an answer arrive that takes longer than a minute, and asks again then", async () => {
  const minutes = observable.box(0);
  let readings = 0;
  const clock = createPatientClock(
    // As clocks do that run only while they are observed.
    computed(() => {
      // The count makes each recomputation a new time, so a clock that lost its observer and began
      // anew would show up as an extra request.
      readings += 1;

      return `${minutes.get()} ${readings}`;
    }),
  );
  const requests: PromiseWithResolvers<string>[] = [];
  const { value } = asyncComputed({
    getValueFromObservedPromise: () => {
      clock.get();
      const request = Promise.withResolvers<string>();
      requests.push(request);

      return clock.waitFor(request.promise);
    },
    betweenUpdates: "show-latest-value",
  });
  const tick = async () => {
    // Lets `waitFor` count its work first, which it does one microtask after being called.
    await Promise.resolve();
    runInAction(() => minutes.set(minutes.get() + 1));
    value.get();
  };

  onTestFinished(autorun(() => void value.get()));
  await tick();
  await tick();
  expect(requests).toHaveLength(1);

  requests[0]?.resolve("slow");
  await expect.poll(() => value.get()).toBe("slow");
  await expect.poll(() => requests.length).toBe(2);

  requests[1]?.resolve("fresh");
  await expect.poll(() => value.get()).toBe("fresh");
  // Leaves time for the timer in `waitFor` to release the clock. The time has not moved since the
  // second request, so no third may follow.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(requests).toHaveLength(2);
});
