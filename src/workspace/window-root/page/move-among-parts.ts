/*
 * Moves the keyboard focus from one part of the window to the next or the previous, in document
 * order and round again. While the application runs, a listener on the document notes which
 * element last had the focus in each part, and a move reads those notes to return there. Both
 * share them through one injectable. F6 and Shift+F6 start a move, and so does a message on the
 * channel, which leads forwards only.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { getTabStops } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { isModalShown } from "#ui/components/modals/modal.tsx";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { moveToNextPartChannel, partOfWindow } from "../contracts.ts";

/**
 * Relies on `partOfWindow` having a single key, the name of the attribute: two would be joined by
 * a comma into an invalid selector.
 */
const selector = `[${Object.keys(partOfWindow)}]`;

/**
 * The map holds its parts weakly, so a note does not keep a part alive that has left the page.
 */
export const focusInPartsInjectable = make(
  "focus-in-parts-of-window",
  (): { readonly lastIn: WeakMap<Element, HTMLElement>; latestPart?: Element } => ({
    lastIn: new WeakMap(),
  }),
);

export const followingFocusInParts = getTemporalStartableStoppable({
  id: "follow-focus-in-parts-of-window",
  getStartAndGetStopper: (di) => () => {
    const focus = di.inject(focusInPartsInjectable);
    const listening = new AbortController();

    const note = ({ target }: FocusEvent) => {
      const part = target instanceof HTMLElement && target.closest(selector);

      // Focus outside the parts, as in a menu, leaves the notes alone, so `latestPart` still tells
      // where the user was before.
      if (part) {
        focus.lastIn.set(part, target);
        focus.latestPart = part;
      }
    };

    // `focusin` bubbles, unlike `focus`, so one listener on the document is enough.
    document.addEventListener("focusin", note, { signal: listening.signal });

    return () => listening.abort();
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});

/** Where the keyboard is of most use in a part that nobody has been in. */
const findEntry = (part: Element): HTMLElement | undefined => {
  // The stops are searched in three rounds. If they are a tab and then a link inside its tab
  // panel, the first round finds nothing and the second picks the link, not the tab. A part
  // without stops gives undefined, and the focus stays where it is.
  const stops = getTabStops(part);

  return (
    stops.find((stop) => stop.matches('[role="tree"], [data-row], textarea, [role="textbox"]')) ??
    stops.find((stop) => stop.closest('[role="tabpanel"]')) ??
    stops[0]
  );
};

export const moveAmongPartsInjectable = make("move-among-parts-of-window", (di) => {
  const focus = di.inject(focusInPartsInjectable);

  return (step: 1 | -1) => {
    // Moving now would take the focus out of the modal to a part behind it.
    if (isModalShown()) {
      return;
    }

    // Looked up at each move, because parts come and go with what the window shows.
    const parts = [...document.querySelectorAll(selector)];
    const isCurrent = (part: Element) => part.contains(document.activeElement);
    // Who has been in a menu meanwhile goes on from where he was.
    const current = parts.find(isCurrent) ?? focus.latestPart;
    // Of three parts, the last plus 1 is 3 % 3 = 0, the first again. The first minus 1 is -1 % 3 =
    // -1, which `at` counts from the end, so the last. Without parts the index is NaN and `next`
    // is undefined.
    const next = parts.at((parts.indexOf(current as Element) + step) % parts.length);
    const last = next && focus.lastIn.get(next);

    // The noted element may have been hidden or removed since. `checkVisibility` is false in both
    // cases, and the entry is then looked for anew.
    (last?.checkVisibility() ? last : next && findEntry(next))?.focus();
  };
});

/**
 * F6 leads from the navigator to the views, on to the dock and round again, and with Shift the other way.
 * Programs in terminals have uses of their own for it, so those are left with Control held, too.
 */
const getShortcut = (id: string, shift: boolean, step: 1 | -1) =>
  getInjectable({
    id,
    injectionToken: keyboardMouseShortcutInjectionToken,
    instantiate: (di) => {
      const keys = { shift, code: "F6" };

      return {
        binding: di.inject(getBindingInjectionToken)({ darwin: keys, linuxOrWindows: keys }),
        invoke: () => di.inject(moveAmongPartsInjectable)(step),
      };
    },
  });

export const moveToNextPartInjectable = getShortcut("move-to-next-part-of-window", false, 1);
export const moveToPreviousPartInjectable = getShortcut("move-to-previous-part", true, -1);

export const moveToNextPartListenerInjectable = getMessageChannelListenerInjectable({
  id: "move-to-next-part-of-window",
  channel: moveToNextPartChannel,
  tags: [applicationWindowOnly],
  // Carries out the click on the menu item, which sends on the same channel.
  getHandler: (di) => () => di.inject(moveAmongPartsInjectable)(1),
});
