import { useEffect, useMemo } from "react";
import type { Subscribable } from "../contracts.ts";

/** Keeps the data live for as long as the component is there. Its `value` is a promise of the first. */
export const useSubscribable = <Value>(subscribable: Subscribable<Value>) => {
  const subscription = useMemo(() => subscribable.subscribe(), [subscribable]);

  useEffect(() => {
    subscription.claim();

    return subscription.dispose;
  }, [subscription]);

  return subscription;
};
