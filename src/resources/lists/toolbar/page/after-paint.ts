import { computed, type IComputedValue, observable, reaction, runInAction } from "mobx";
import { whileObserved } from "#core/utilities/reactive/while-observed.ts";

/** The same value, once the page has been painted with it: what takes long to follow it keeps nobody waiting. */
export const afterPaint = <Value>(value: IComputedValue<Value>): IComputedValue<Value> => {
  const followed = observable.box(value.get(), { deep: false });
  const follow = () => runInAction(() => followed.set(value.get()));

  return whileObserved(
    computed(() => followed.get()),
    () => {
      follow();

      return reaction(() => value.get(), follow, {
        scheduler: (run) => void requestAnimationFrame(() => setTimeout(run)),
      });
    },
  );
};
