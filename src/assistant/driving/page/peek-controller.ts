import { computed, type IComputedValue, observable, runInAction } from "mobx";

/** How long the pointer rests on the pill before the terminal shows, in milliseconds. */
const restingTime = 300;

export type PeekController = {
  readonly open: IComputedValue<boolean>;
  /** The pointer has come to the line that says who drives, or has left it. */
  readonly pointAtPill: (isPointing: boolean) => void;
  readonly pointerMoved: (pointer: {
    readonly x: number;
    readonly y: number;
    readonly overThePill: boolean;
  }) => void;
  readonly close: () => void;
};

/** Opens the view of a driver's terminal for who points at the pill, and keeps it while he stays there. */
export const createPeekController = (): PeekController => {
  const open = observable.box(false);
  let timer: ReturnType<typeof setTimeout> | undefined;

  const close = () => {
    clearTimeout(timer);
    runInAction(() => open.set(false));
  };

  return {
    open: computed(() => open.get()),
    pointAtPill: (isPointing) => {
      clearTimeout(timer);

      if (isPointing) {
        timer = setTimeout(() => runInAction(() => open.set(true)), restingTime);
      }
    },
    pointerMoved: ({ overThePill }) => {
      if (!overThePill) {
        close();
      }
    },
    close,
  };
};
