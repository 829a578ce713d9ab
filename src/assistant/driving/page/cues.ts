/*
 * Holds what the page shows of a tool at work: the guides to the place it is about to act on, the
 * tool's own mouse, and the peek at a driver's terminal. The guides belong to a turn and vanish
 * with it, without anybody having to clear them. Moving them also sets the speed of the tool,
 * since `moveTo` resolves only after the user had time to follow. The `while…` methods hold a
 * state for as long as some work runs and let it go even if the work fails.
 */
import { action, computed, observable, runInAction } from "mobx";
import {
  aiToolDrivingGuidesShownInjectionToken,
  type DrivableWindowRef,
} from "#core/ai-tool-driving/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import {
  type DrivingTurn,
  drivingTurnsInjectionToken,
  type InWindow,
  type Point,
  type Rectangle,
} from "../contracts.ts";
import { drivingPaceInjectable } from "../preferences.ts";

// In milliseconds, at the first pace

const firstDelay = 150;
const glideTime = 450;
/**
 * The pause on the target after the glide, so that the user sees it before the tool acts.
 */
const dwellTime = 250;

const saidFor = 4_000;

export type PointerCue = Point & InWindow & { readonly glideMs: number };
export type TargetCue = Rectangle & InWindow;
/**
 * `at` makes two presses at the same place differ from each other.
 */
export type PressCue = Point & InWindow & { readonly at: number };

type Cues = {
  readonly turn: DrivingTurn | undefined;
  readonly window?: DrivableWindowRef;
  readonly pointer?: PointerCue;
  readonly target?: TargetCue | undefined;
  readonly press?: PressCue;
  readonly explanation?: string;
  readonly said?: string | undefined;
};

/** The signs that show the user where a tool is about to act. They go with the turn that they belong to. */
export const drivingCuesInjectable = make("driving-cues", (di) => {
  const turns = di.inject(drivingTurnsInjectionToken);
  const areShown = di.inject(aiToolDrivingGuidesShownInjectionToken);
  const pace = di.inject(drivingPaceInjectable);
  const delay = di.inject(delayInjectionToken);
  // Not deep, so that MobX keeps the turn as the very object it was given. A deep box could
  // replace it with an observable copy, and the comparison by identity below would fail.
  const kept = observable.box<Cues>({ turn: undefined }, { deep: false });
  let sayings = 0;

  // Cues kept from an earlier turn are not erased but ignored: as soon as the current turn is
  // another one, nothing but that turn is left.
  const cues = computed((): Cues => {
    const turn = turns.current.get();

    return turn && kept.get().turn === turn ? kept.get() : { turn };
  });

  // Merges into `cues` and not into `kept`, so the first change in a new turn leaves those of the
  // old one behind. A key given as undefined clears that cue.
  const set = action((changed: Omit<Cues, "turn">) => kept.set({ ...cues.get(), ...changed }));

  /** Nobody follows in a window that he doesn't see. */
  const getPauseFactor = (isFast: boolean) =>
    isFast || !areShown.get() || document.hidden ? 0 : 1 / (pace.reactive.current()?.get() ?? 1);

  return {
    moveTo: async (
      window: DrivableWindowRef,
      point: Point,
      rectangle: Rectangle,
      signal: AbortSignal,
      { fast = false }: { readonly fast?: boolean | undefined } = {},
    ) => {
      // At a pace of 2 the factor is 0.5: 75 ms before the glide, then 350 ms for glide and
      // dwelling. At a factor of 0 the cues are still set, but the pointer jumps and nothing
      // waits.
      const factor = getPauseFactor(fast);
      set({ target: { ...rectangle, window } });

      if (factor > 0) {
        await delay(firstDelay * factor, signal);
      }

      // The user may have stopped the tool during the delay. Then the pointer stays where it was.
      if (!signal.aborted) {
        set({ pointer: { ...point, window, glideMs: glideTime * factor } });
      }

      if (factor > 0) {
        await delay((glideTime + dwellTime) * factor, signal);
      }
    },

    pressed: (window: DrivableWindowRef, { x, y }: Point) =>
      set({ press: { x, y, window, at: Date.now() }, target: undefined }),

    // Only the latest saying ends itself. If a second one follows after 3 seconds, the timer of
    // the first finds the count at 2 instead of 1 and leaves the second its full 4 seconds.
    say: (said: string) => {
      sayings += 1;
      const saying = sayings;
      set({ said });
      void delay(saidFor).then(() => {
        if (saying === sayings) {
          set({ said: undefined });
        }
      });
    },

    actIn: (window: DrivableWindowRef) => set({ window }),

    // A blank reason leaves the earlier one in place. Once given, an explanation is the caption
    // for the rest of the turn, ahead of anything said.
    explain: (why: string | undefined) => {
      if (why?.trim()) {
        set({ explanation: why.trim() });
      }
    },

    /** The window that the tool was last busy with. */
    window: computed(() => cues.get().window),
    pointer: computed(() => cues.get().pointer),
    target: computed(() => cues.get().target),
    press: computed(() => cues.get().press),
    caption: computed(() => cues.get().explanation ?? cues.get().said),
  };
});

/** Where the tool's own mouse is, and whether it presses its button or a key now. */
export const toolPointerInjectable = make("ai-tool-driving-tool-pointer", () => {
  const at = observable.box<(Point & InWindow) | undefined>(undefined, { deep: false });
  const pressingIn = observable.box<DrivableWindowRef | undefined>(undefined, { deep: false });

  return {
    at: computed(() => at.get()),
    pressingIn: computed(() => pressingIn.get()),
    movesTo: (window: DrivableWindowRef, x: number, y: number) =>
      runInAction(() => at.set({ window, x, y })),
    whilePressing: async <Result>(window: DrivableWindowRef, press: () => Promise<Result>) => {
      runInAction(() => pressingIn.set(window));

      try {
        return await press();
      } finally {
        // Also after a failed press, or the window would count as pressed in for good.
        runInAction(() => pressingIn.set(undefined));
      }
    },
  };
});

/**
 * The state of the peek at a driver's terminal, which is unseen and untouchable at times: what the user sees of a
 * driver is no part of what the driver sees and presses.
 */
export const terminalPeekInjectable = make("ai-tool-driving-terminal-peek", () => {
  const getState = () => {
    // A count and not a flag, since works may overlap: with two of them running, the end of the
    // first leaves 1, and the state still holds.
    const count = observable.box(0);
    const add = action((difference: number) => count.set(count.get() + difference));

    return {
      holds: computed(() => count.get() > 0),
      during: async <Result>(work: () => Promise<Result>) => {
        add(1);

        try {
          return await work();
        } finally {
          add(-1);
        }
      },
    };
  };
  // Two separate counts, so a terminal may be untouchable while it is still seen.
  const unseen = getState();
  const untouchable = getState();

  return {
    unseen: unseen.holds,
    untouchable: untouchable.holds,
    whileUnseen: unseen.during,
    whileUntouchable: untouchable.during,
  };
});
