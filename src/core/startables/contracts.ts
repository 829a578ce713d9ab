/*
 * Keeps activities from being started or stopped out of turn, and can tie them to moments of the
 * application's life. The guard holds a small state and the stopper of the latest start. The
 * second function puts such a guard in an injectable of its own and adds two runnables, one that
 * starts it and one that stops it; both inject the same guard and so see the same state.
 */
import type { Runnable } from "#core/application/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { isPromise } from "#core/utilities/promises/promises.ts";
import type { Disposer, MaybePromise } from "#core/utilities/values/types.ts";

/** An activity that is either under way or not. */
type StartableStoppable<Started extends MaybePromise<void> = MaybePromise<void>> = {
  readonly started: boolean;
  readonly start: () => Started;
  readonly stop: () => void;
};

/**
 * Guards an activity from being started or stopped twice. `startAndGetStopper` starts it and gives the
 * function that stops it:
 *
 *     const listening = getStartableStoppable("listening", () => socket.on("message", show));
 */
export const getStartableStoppable = <Stopper extends MaybePromise<Disposer>>(
  id: string,
  startAndGetStopper: () => Stopper,
) => {
  // Goes from "stopped" through "starting" to "started" and back. `start` is accepted only in the
  // first, `stop` only in the last.
  let state: "stopped" | "starting" | "started" = "stopped";
  let stopper: Disposer | undefined;

  const keep = (given: Disposer) => {
    stopper = given;
    state = "started";
  };

  const startableStoppable: StartableStoppable = {
    get started() {
      return state === "started";
    },
    start: () => {
      if (state !== "stopped") {
        throw new Error(
          `Tried to start "${id}", but it ${state === "started" ? "is already started" : "was already starting"}.`,
        );
      }

      // Set before the activity is called, so a second `start` is refused even while the first
      // still waits for its stopper.
      state = "starting";
      const given: MaybePromise<Disposer> = startAndGetStopper();

      // With a promised stopper the caller gets a promise that resolves once the activity counts
      // as started. Otherwise it is started when `start` returns.
      return isPromise(given) ? given.then(keep) : keep(given as Disposer);
    },
    stop: () => {
      if (state !== "started") {
        throw new Error(
          `Tried to stop "${id}", but it ${state === "stopped" ? "is already stopped" : "was starting"}.`,
        );
      }

      // Comes before the change of state: if the stopper throws, the activity still counts as
      // started and `stop` can be called again.
      stopper?.();
      state = "stopped";
    },
  };

  // The type of `start` follows the stopper: a promised one makes it `Promise<void>`, a plain one
  // `void`.
  return startableStoppable as StartableStoppable<
    Stopper extends PromiseLike<unknown> ? Promise<void> : void
  >;
};

/**
 * An activity that lasts from one moment of the application's life to another:
 *
 *     export const trackingClusters = getTemporalStartableStoppable({
 *       id: "tracking-clusters",
 *       getStartAndGetStopper: (di) => () => di.inject(trackClustersInjectable)(),
 *       whenToStart: afterApplicationIsLoadedInjectionToken,
 *       whenToStop: onClosingOfApplicationInjectionToken,
 *     });
 */
export const getTemporalStartableStoppable = ({
  id,
  getStartAndGetStopper,
  whenToStart,
  whenToStop,
  tags = [],
}: {
  readonly id: string;
  /**
   * The outer function may prepare asynchronously and runs when the guard is created; the inner
   * one runs on each start.
   */
  readonly getStartAndGetStopper: (di: Di) => MaybePromise<() => MaybePromise<Disposer>>;
  readonly whenToStart: InjectionToken<Runnable>;
  readonly whenToStop: InjectionToken<Runnable>;
  readonly tags?: readonly unknown[];
}) => {
  const startable = getInjectable({
    id: `startable-for-${id}`,
    tags,
    instantiate: async (di) => getStartableStoppable(id, await getStartAndGetStopper(di)),
  });

  return getInjectableBunch({
    startable,
    start: getInjectable({
      id: `start-for-${id}`,
      tags,
      injectionToken: whenToStart,
      // The guard is injected within `run`, so what the activity depends on is not created before
      // its moment comes.
      instantiate: (di) => ({ run: async () => (await di.inject(startable)).start() }),
    }),
    stop: getInjectable({
      id: `stop-for-${id}`,
      tags,
      injectionToken: whenToStop,
      instantiate: (di) => ({
        run: async () => {
          // `started` is a getter and is read here, at the moment of stopping. An activity that
          // never started, or is still starting, is passed over, where `stop` would throw.
          const { started, stop } = await di.inject(startable);

          if (started) {
            stop();
          }
        },
      }),
    }),
  });
};
