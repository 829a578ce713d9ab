/*
 * Opens kept windows again. The window's kind does the opening; around it the window gets back its
 * name and placement and is waited for in the records. Two paths lead to the result: one waits for
 * the kind to finish, the other starts once the kind has told which id it chose, so that a caller
 * can have the window while it still loads. If the kind gives no window, a notice can open in its
 * place.
 */
import { once } from "es-toolkit";
import { computed } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  getSubWindowKindId,
  subWindowReopeningInjectionToken,
} from "#shell/sub-windows/kinds/contracts.ts";
import {
  canReopenWindowInjectionToken,
  canReopenWindowReactiveInjectionToken,
  type ReopenPlacement,
  reopenWindowInjectionToken,
} from "#shell/sub-windows/layouts/contracts.ts";
import type { WindowPlacement } from "#shell/windows/contracts.ts";
import { nameSubWindowInjectionToken, type SubWindow, toSubWindow } from "../contracts.ts";
import { placeWindowChannel, setWindowStateChannel } from "../layout-channels.ts";
import { outOfDateWindowInjectableBunch, outOfDateWindowKind } from "./out-of-date-window.tsx";
import { recordsOfWindowsInjectable } from "./window-records.ts";

/** A window opens normally before it is minimised. Without any wish it opens where it was. */
const toOpeningPlacement = ({
  state,
  bounds,
  displayId,
}: ReopenPlacement): WindowPlacement | undefined =>
  state || bounds || displayId !== undefined
    ? {
        ...(bounds && { bounds }),
        ...(displayId !== undefined && { displayId }),
        ...(state && { state: state === "minimized" ? "normal" : state }),
      }
    : undefined;

export const openOutOfDateWindowInjectable = getInjectable2({
  id: "open-out-of-date-window",
  consumptions: [getRandomIdInjectionToken],
  instantiate:
    (di) =>
    () =>
    async (title: string, placement: WindowPlacement | undefined): Promise<SubWindow> => {
      const id = di.inject(getRandomIdInjectionToken)()();
      const open = di.inject(outOfDateWindowInjectableBunch.openSubWindow)();
      // An empty title falls back to a fixed one, so that the notice has something to quote.
      await open({ id, params: { title: title || "Ostrel" }, placement });

      return { kind: getSubWindowKindId(outOfDateWindowKind, di.scopeIds), id };
    },
});

export const reopenWindowInjectable = provide(reopenWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const name = di.inject(nameSubWindowInjectionToken);
  const openOutOfDateWindow = di.inject(openOutOfDateWindowInjectable);
  const { waitFor } = di.inject(recordsOfWindowsInjectable);

  return async (reopening, wanted = {}) => {
    const [kind] = di.injectMany(subWindowReopeningInjectionToken.for(reopening.kindId));

    // Without a registered kind nothing is tried, and no notice opens either, even if the caller
    // wished for one.
    if (!kind) {
      return undefined;
    }

    const placement = toOpeningPlacement(wanted);
    // The kind resolves this with the id. If it never does, the shorter path stays pending and the
    // full one decides.
    const chosen = Promise.withResolvers<string>();
    const toWindow = (id: string): SubWindow => ({ kind: reopening.kindId, id });

    /** Before anybody is told of the window: what they do with it is to last. */
    const arrange = once(async (id: string) => {
      const window = toWindow(id);

      if (reopening.name) {
        await name(window, reopening.name);
      }

      // A kind that opens its windows placed was given the placement in the call to reopen.
      if (placement && !kind.opensPlaced) {
        await request(placeWindowChannel, { window, placement });
      }

      return window;
    });

    const reopen = async () => {
      // An error is logged and becomes undefined, so what follows treats it like a kind that gave
      // no window.
      try {
        return await kind.reopen(reopening.kept, {
          placement,
          continuesOpeningOf: toSubWindow(reopening.opening),
          onWindowChosen: chosen.resolve,
        });
      } catch (error) {
        di.inject(logErrorInjectionToken)(
          `[SUB-WINDOWS]: A window of kind "${reopening.kindId}" could not be opened again`,
          error,
        );

        return undefined;
      }
    };

    /** Gives the window once it shows, or the one that tells why there is none. */
    const open = async () => {
      const id = await reopen();

      if (id !== undefined) {
        return arrange(id);
      }

      // The notice goes where the lost window was wanted, and just for a caller that asked to be
      // told.
      return wanted.tellWhenOutOfDate ? openOutOfDateWindow(reopening.title, placement) : undefined;
    };

    const openAndList = async () => {
      const window = await open();

      if (!window) {
        return undefined;
      }

      // Comes after the opening, for which the placement said "normal" in place of "minimized".
      if (wanted.state === "minimized") {
        await request(setWindowStateChannel, { window, state: "minimized" });
      }

      // The outcome isn't looked at: the window has opened, so it is given in either case.
      await waitFor(() => window);

      return window;
    };

    // Has to run before the shorter path can get anywhere, since this is what makes the kind
    // choose an id. It also serves that path as its fallback.
    const opened = openAndList();

    /** Gives the window while it still loads. */
    const listed = async () => {
      const id = await chosen.promise;

      // If the wait ends without the window, the full path answers, be it with a window, the
      // notice or undefined.
      return (await waitFor(() => toWindow(id))) ? arrange(id) : opened;
    };

    // A minimised window takes the full path alone, as the shorter one could give it out before it
    // is minimised. For the rest, the path that settles first wins.
    return wanted.state === "minimized" ? opened : Promise.race([opened, listed()]);
  };
});

/**
 * An unregistered kind gives an empty list, and with it false.
 */
export const canReopenWindowInjectable = provide(
  canReopenWindowInjectionToken,
  (di) =>
    async ({ kindId, kept }) =>
      di
        .injectMany(subWindowReopeningInjectionToken.for(kindId))
        .some(({ canReopen }) => canReopen(kept)),
);

export const canReopenWindowReactiveInjectable = getInjectable2({
  id: "can-reopen-window-reactive",
  injectionToken: canReopenWindowReactiveInjectionToken,
  consumptions: [computedInjectMaybeInjectionToken],
  instantiate:
    (di) =>
    ({ kindId, kept }) => {
      const kind = di.inject(computedInjectMaybeInjectionToken)()(
        subWindowReopeningInjectionToken.for(kindId),
      );

      // Follows the kind: false while none is registered, then whatever the kind says of the kept
      // data.
      return computed(() => kind.get()?.canReopen(kept) === true);
    },
});
