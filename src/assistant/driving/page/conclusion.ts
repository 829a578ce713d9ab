import { computed, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import type { Conclusion } from "../turns.ts";

/** How the last turn ended, until the next one begins or the user has seen enough of it. */
export const drivingConclusionInjectable = make("driving-conclusion", () => {
  const concluded = observable.box<Conclusion | undefined>(undefined, { deep: false });

  return {
    concluded: computed(() => concluded.get()),
    conclude: (conclusion: Conclusion) => runInAction(() => concluded.set(conclusion)),
    dismiss: () => runInAction(() => concluded.set(undefined)),
  };
});
