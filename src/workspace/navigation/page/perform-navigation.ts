/*
 * Performs navigations one at a time: a later one aborts the one in flight. A request either goes
 * to the application window or runs its preconditions and then the navigation itself, with history
 * recording suppressed meanwhile. After arrival the listeners are told, and the visit is recorded
 * last, so a failed navigation leaves no trace in the history.
 */
import { provide } from "#core/container/injectable.ts";
import { rejectPromiseBy } from "#core/utilities/events/abort.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import {
  isApplicationWindow,
  thisWindowIdInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { suppressHistoryRecordingWhileInjectionToken } from "#workspace/navigation/history/contracts.ts";
import {
  afterNavigationInjectionToken,
  type NavigationRequest,
  NavigationSupersededError,
  type NavigationTarget,
  navigatingOpensInWindowOfItsOwnInjectionToken,
  performNavigationInjectionToken,
} from "../contracts.ts";
import { navigateInApplicationWindowInjectable } from "./application-window.ts";
import { recordVisitInjectable } from "./record-visit.ts";

type InFlight = { readonly controller: AbortController; readonly description: string };

export const performNavigationInjectable = provide(performNavigationInjectionToken, (di) => {
  const suppressRecordingWhile = di.inject(suppressHistoryRecordingWhileInjectionToken);
  const record = di.inject(recordVisitInjectable);
  let inFlight: InFlight | undefined;

  // Preconditions for a window of its own apply only if such a window would open and the target
  // has them. Otherwise the usual ones do.
  const getPreconditions = <Params>(target: NavigationTarget<Params>) => {
    const [opensInWindowOfItsOwn] = di.injectMany(navigatingOpensInWindowOfItsOwnInjectionToken);

    return (
      (opensInWindowOfItsOwn?.() && target.preconditionsInWindowOfItsOwn) || target.preconditions
    );
  };

  return async <Params>({ kind, params, target }: NavigationRequest<Params>) => {
    if (
      target.window === "application" &&
      !isApplicationWindow(di.inject(thisWindowIdInjectionToken))
    ) {
      await di.inject(navigateInApplicationWindowInjectable)(kind, params);

      return;
    }

    const description = target.describe(params);
    // Read before any step runs, since navigating may change what the target shows.
    const paramsBefore = target.placeShown?.();
    const placeBefore = paramsBefore !== undefined && {
      place: { kind, params: paramsBefore },
      description: target.describe(paramsBefore),
    };
    const arrival = Promise.withResolvers<Place>();
    // Only who was superseded by this navigation waits for it.
    arrival.promise.catch(() => {});

    // The aborted navigation fails with its own description and a promise of this one's arrival:
    // "slow" superseded by "fast" can await where "fast" ends up.
    inFlight?.controller.abort(
      new NavigationSupersededError(inFlight.description, arrival.promise),
    );

    const navigation: InFlight = { controller: new AbortController(), description };
    inFlight = navigation;
    const { signal } = navigation.controller;

    const takeSteps = async () => {
      for (const step of [...getPreconditions(target), target.navigate]) {
        await step(params, signal);
        // A step that ignores the signal still can't lead on to the next one.
        signal.throwIfAborted();
      }
    };

    try {
      // The race ends the wait as soon as the signal aborts, even while a step is pending.
      await suppressRecordingWhile(() => Promise.race([takeSteps(), rejectPromiseBy(signal)]));

      const place: Place = { kind, params };

      for (const tell of di.injectMany(afterNavigationInjectionToken)) {
        tell(place);
      }

      arrival.resolve(place);
    } catch (error) {
      // After an abort a step may fail in its own way, so the reason of the abort takes
      // precedence.
      const reason = signal.aborted ? signal.reason : error;
      arrival.reject(reason);

      throw reason;
    } finally {
      // A later navigation may already stand here, and clearing it would make it impossible to
      // supersede.
      if (inFlight === navigation) {
        inFlight = undefined;
      }
    }

    record({ place: { kind, params }, description, placeBefore });
  };
});
