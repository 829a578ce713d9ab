import { type IComputedValue, onBecomeObserved, onBecomeUnobserved } from "mobx";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** The value, for which something is done from when it is first observed until nobody observes it. */
export const whileObserved = <Value>(
  value: IComputedValue<Value>,
  start: () => Disposer,
): IComputedValue<Value> => {
  let stop: Disposer = noop;

  onBecomeObserved(value, () => {
    stop = start();
  });
  onBecomeUnobserved(value, () => stop());

  return value;
};
