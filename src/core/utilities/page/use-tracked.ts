import { autorun, type IComputedValue } from "mobx";
import { useCallback, useMemo, useSyncExternalStore } from "react";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";

/**
 * The current value, in a component that is drawn again when it changes. A scheduler, which has to
 * stay the same function, can put that off.
 */
export const useTracked = <Value>(
  computed: IComputedValue<Value>,
  scheduler?: (run: () => void) => unknown,
): Value => {
  const latest = useMemo(() => ({ value: asNonReactive(computed) }), [computed]);

  const subscribe = useCallback(
    (draw: () => void) =>
      autorun(() => {
        latest.value = computed.get();
        draw();
      }, scheduler && { scheduler }),
    [computed, latest, scheduler],
  );

  return useSyncExternalStore(subscribe, () => latest.value);
};
