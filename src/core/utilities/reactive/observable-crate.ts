import { observable, runInAction } from "mobx";

type Transition<Value> = {
  readonly from: Value;
  readonly to: Value;
  readonly onTransition: () => unknown;
};

/**
 * An observable value that acts on its changes:
 *
 *     const door = observableCrate<"open" | "closed">("closed", [
 *       { from: "closed", to: "open", onTransition: ringBell },
 *     ]);
 */
export const observableCrate = <Value>(
  initial: Value,
  transitions: readonly Transition<NoInfer<Value>>[] = [],
) => {
  const box = observable.box(initial, { deep: false });

  return {
    get: (): Value => box.get(),

    set: (value: Value): void =>
      runInAction(() => {
        const current = box.get();
        const transition = transitions.findLast(({ from, to }) => from === current && to === value);

        box.set(value);
        transition?.onTransition();
      }),
  };
};
