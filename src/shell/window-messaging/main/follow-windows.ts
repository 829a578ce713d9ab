/*
 * Keeps pending requests and observations in step with the pages behind the windows. A computed
 * map pairs the key of a listening window with its page, and a reaction compares the new map with
 * the previous one. What dropped out is forgotten, what appeared is taken up. It starts on load of
 * the application and stops on its closing.
 */
import { computed, reaction, runInAction } from "mobx";
import {
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { describeWindowWire, wireError } from "../channels.ts";
import { getWindowKey, isSameWindow, type WindowId } from "../contracts.ts";
import {
  getListeningPageInjectable,
  sendIfListeningInjectable,
  startedPagesInjectable,
  windowsForMessagingInMainInjectable,
} from "./open-windows.ts";
import { pendingWindowRequestsInjectable } from "./relay-messages.ts";
import {
  endObservationInjectable,
  startObservationInjectable,
  windowObservationsInjectable,
} from "./relay-values.ts";

type ListeningWindow = { readonly id: WindowId; readonly page: object };

/** Those of some windows whose page is not among the others: a window that was reloaded has another. */
const without = (
  windows: ReadonlyMap<string, ListeningWindow>,
  others: ReadonlyMap<string, ListeningWindow>,
) =>
  Array.from(windows.entries())
    .filter(([key, { page }]) => others.get(key)?.page !== page)
    .map(([, window]) => window);

/** Ends what others have with a page that has gone, and takes it up again with the next one of the window. */
export const followingWindowsForMessaging = getTemporalStartableStoppable({
  id: "follow-windows-for-messaging",
  getStartAndGetStopper: (di) => () => {
    const { windows } = di.inject(windowsForMessagingInMainInjectable);
    const getListeningPage = di.inject(getListeningPageInjectable);
    const started = di.inject(startedPagesInjectable);
    const requests = di.inject(pendingWindowRequestsInjectable);
    const observations = di.inject(windowObservationsInjectable);
    const send = di.inject(sendIfListeningInjectable);
    const start = di.inject(startObservationInjectable);
    const end = di.inject(endObservationInjectable);

    // A window is in the map only while its connected page is also the one that reported its
    // start, so a loading window is left out.
    const listeningWindows = computed(
      () =>
        new Map(
          windows.get().flatMap((window): [string, ListeningWindow][] => {
            const { id } = window;
            const page = getListeningPage(window);

            return page ? [[getWindowKey(id), { id, page }]] : [];
          }),
        ),
    );

    const forget = ({ id, page }: ListeningWindow) => {
      // Unless the next page of the window has started already.
      if (started.get(getWindowKey(id)) === page) {
        runInAction(() => started.delete(getWindowKey(id)));
      }

      // Settling deletes from the map, so the loop walks a copy. Without the error, whoever asked
      // would go on waiting for the page that has gone.
      for (const { to, settle } of [...requests.values()]) {
        if (isSameWindow(to, id)) {
          settle(wireError(`${describeWindowWire(id)} closed before answering`));
        }
      }

      // An observation goes when its observer goes. When only the followed window goes, the entry
      // stays for takeUp to start again, and the observer is told to fall back meanwhile.
      for (const [observationId, { observer, of }] of [...observations]) {
        if (isSameWindow(observer, id)) {
          end(observationId);
        } else if (isSameWindow(of, id)) {
          send(observer, { type: "observation-ended", observationId });
        }
      }
    };

    const takeUp = ({ id }: ListeningWindow) => {
      for (const [observationId, observation] of observations) {
        if (isSameWindow(observation.of, id)) {
          start(observationId, observation);
        }
      }
    };

    return reaction(
      () => listeningWindows.get(),
      (now, before) => {
        // When page A is replaced by page B in one step, the window is in both lists. A is
        // forgotten first, so observers hear of the ending before B is asked for values.
        without(before, now).forEach(forget);
        without(now, before).forEach(takeUp);
      },
    );
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
