import { useState } from "react";

/** Tells whether calls of an asynchronous function are pending: `const [isSaving, saveNow] = useAsyncTracking(save)` */
export const useAsyncTracking = <Args extends readonly unknown[], Result>(
  callback: (...args: Args) => Promise<Result>,
): readonly [isWaiting: boolean, run: (...args: Args) => Promise<Result>] => {
  const [pending, setPending] = useState(0);

  const run = async (...args: Args) => {
    setPending((count) => count + 1);

    try {
      return await callback(...args);
    } finally {
      setPending((count) => count - 1);
    }
  };

  return [pending > 0, run];
};
