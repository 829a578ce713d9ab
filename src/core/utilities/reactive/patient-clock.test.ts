import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { asyncComputed } from "./async-computed.ts";
import { createPatientClock } from "./patient-clock.ts";

it("lets an answer arrive that takes longer than a minute, and asks again then", async () => {
  const minutes = observable.box(0);
  const clock = createPatientClock(computed(() => minutes.get()));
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
    await Promise.resolve();
    runInAction(() => minutes.set(minutes.get() + 1));
    value.get();
  };

  value.get();
  await tick();
  await tick();
  expect(requests).toHaveLength(1);

  requests[0]?.resolve("slow");
  await expect.poll(() => value.get()).toBe("slow");
  expect(requests).toHaveLength(2);
});
