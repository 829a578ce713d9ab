import { type MouseEvent, useEffect, useMemo, useReducer, useRef } from "react";
import { longestHurry } from "#core/utilities/promises/second-press.ts";

/** In milliseconds. Who leaves the mouse alone for longer reads the list, and wants to see what comes. */
const longestAim = 5_000;

/** Whether the user is about to click a row, which has to stay under the mouse then. */
export type Aim = {
  readonly isTaken: () => boolean;
  /** Has the table drawn anew once it is not. */
  readonly redrawAfterwards: () => void;
  /** Takes no click for the row, for a moment, that has come under the mouse in the place of one that is gone. */
  readonly miss: (successor: string) => void;
  /** For the element around the rows. */
  readonly handlers: Readonly<
    Record<"onPointerMove" | "onWheel" | "onPointerLeave", () => void> &
      Record<"onClickCapture" | "onContextMenuCapture", (event: MouseEvent) => void>
  >;
};

export const useAim = (): Aim => {
  const movedAt = useRef(-longestAim);
  const isAwaited = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const missed = useRef<{ readonly successor: string; readonly at: number }>(undefined);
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

    const leaveOut = (event: MouseEvent) => {
      const { current } = missed;
      const row = (event.target as Element).closest<HTMLElement>("[data-row]");
      const isSoon = current !== undefined && performance.now() - current.at < longestHurry;
      // Who clicks on and on at one place means whatever comes there.
      const isFirst = event.detail < 2;

      if (isSoon && isFirst && row?.dataset.row === current.successor) {
        event.preventDefault();
        event.stopPropagation();
      }
    };

    const isTaken = () => performance.now() - movedAt.current < longestAim;

    // Nothing else may change for hours, and what has come at the top would stay out of view.
    const redrawOnceLeftAlone = () => {
      clearTimeout(timer.current);
      timer.current = setTimeout(
        () => (isTaken() ? redrawOnceLeftAlone() : redraw()),
        movedAt.current + longestAim - performance.now(),
      );
    };

    return {
      isTaken,
      redrawAfterwards: () => {
        isAwaited.current = true;

        if (isTaken()) {
          redrawOnceLeftAlone();
        }
      },
      miss: (successor: string) => {
        missed.current = { successor, at: performance.now() };
      },
      end,
      handlers: {
        onPointerMove: take,
        // It brings a row under a mouse that rests.
        onWheel: take,
        onPointerLeave: end,
        onClickCapture: leaveOut,
        onContextMenuCapture: leaveOut,
      },
    };
  }, [redrawings]);

  useEffect(() => {
    // Who types looks for other rows.
    addEventListener("keydown", aim.end, { capture: true });

    return () => removeEventListener("keydown", aim.end, { capture: true });
  }, [aim]);

  useEffect(() => () => clearTimeout(timer.current), []);

  return aim;
};
