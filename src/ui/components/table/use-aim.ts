import { useEffect, useMemo, useReducer, useRef } from "react";

/** In milliseconds. Who leaves the mouse alone for longer reads the list, and wants to see what comes. */
const longestAim = 5_000;

/** Whether the user is about to click a row, which has to stay under the mouse then. */
export type Aim = {
  readonly isTaken: () => boolean;
  /** Has the table drawn anew once it is not. */
  readonly redrawAfterwards: () => void;
  /** For the element around the rows. */
  readonly handlers: Readonly<Record<"onPointerMove" | "onWheel" | "onPointerLeave", () => void>>;
};

export const useAim = (): Aim => {
  const movedAt = useRef(-longestAim);
  const isAwaited = useRef(false);
  const [redrawings, redraw] = useReducer((count: number) => count + 1, 0);

  const aim = useMemo(() => {
    const end = () => {
      movedAt.current = -longestAim;

      if (isAwaited.current) {
        isAwaited.current = false;
        redraw();
      }
    };

    const take = () => {
      movedAt.current = performance.now();
    };

    return {
      isTaken: () => performance.now() - movedAt.current < longestAim,
      redrawAfterwards: () => {
        isAwaited.current = true;
      },
      end,
      handlers: {
        onPointerMove: take,
        // It brings a row under a mouse that rests.
        onWheel: take,
        onPointerLeave: end,
      },
    };
  }, [redrawings]);

  useEffect(() => {
    // Who types looks for other rows.
    addEventListener("keydown", aim.end, { capture: true });

    return () => removeEventListener("keydown", aim.end, { capture: true });
  }, [aim]);

  return aim;
};
