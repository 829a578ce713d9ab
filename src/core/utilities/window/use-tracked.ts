import { autorun, type IComputedValue } from "mobx";
import { useCallback, useMemo, useSyncExternalStore } from "react";
import { noop } from "../defined.ts";
import { asNonReactive } from "../reactive.ts";

/** The state kit warns of readings that nothing follows. Here the reader follows right after. */
const readWithoutWarning = <Value>(computed: IComputedValue<Value>): Value => {
  const { warn } = console;
  console.warn = noop;

  try {
    return asNonReactive(computed);
  } finally {
    console.warn = warn;
  }
};

/**
 * The current value, in a component that is drawn again when it changes. A scheduler can put that
 * off: `useTracked(pods, (draw) => setTimeout(draw, 100))`.
 */
export const useTracked = <Value>(
  computed: IComputedValue<Value>,
  scheduler?: (run: () => void) => unknown,
): Value => {
  const latest = useMemo(() => ({ value: readWithoutWarning(computed) }), [computed]);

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
