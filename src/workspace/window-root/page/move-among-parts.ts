import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { getTabStops } from "#desktop/page/dialogs/keep-tab-inside.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { partOfWindow } from "../contracts.ts";

const selector = `[${Object.keys(partOfWindow)}]`;

/** What had the focus last in each part. */
export const lastFocusedInjectable = getInjectable({
  id: "last-focused-in-parts-of-window",
  instantiate: () => new WeakMap<Element, HTMLElement>(),
});

export const followingFocusInParts = getTemporalStartableStoppable({
  id: "follow-focus-in-parts-of-window",
  getStartAndGetStopper: (di) => () => {
    const lastFocused = di.inject(lastFocusedInjectable);
    const listening = new AbortController();

    const note = ({ target }: FocusEvent) => {
      const part = target instanceof HTMLElement && target.closest(selector);

      if (part) {
        lastFocused.set(part, target);
      }
    };

    document.addEventListener("focusin", note, { signal: listening.signal });

    return () => listening.abort();
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});

/** Where the keyboard is of most use in a part that nobody has been in. */
const findEntry = (part: Element): HTMLElement | undefined => {
  const stops = getTabStops(part);

  return (
    stops.find((stop) => stop.matches('[role="tree"], [data-row], textarea, [role="textbox"]')) ??
    stops.find((stop) => stop.closest('[role="tabpanel"]')) ??
    stops[0]
  );
};

/**
 * F6 leads from the navigator to the views, on to the dock and round again, and with Shift the other way.
 * Programs in terminals have uses of their own for it, so those are left with Control held, too.
 */
const getShortcut = (id: string, shift: boolean, step: 1 | -1) =>
  getInjectable({
    id,
    injectionToken: keyboardMouseShortcutInjectionToken,
    instantiate: (di) => {
      const lastFocused = di.inject(lastFocusedInjectable);
      const keys = { shift, code: "F6" };

      return {
        binding: di.inject(getBindingInjectionToken)({ darwin: keys, linuxOrWindows: keys }),
        invoke: () => {
          const parts = [...document.querySelectorAll(selector)];
          const current = parts.findIndex((part) => part.contains(document.activeElement));
          const next = parts.at((current + step) % parts.length);
          const last = next && lastFocused.get(next);

          (last?.checkVisibility() ? last : next && findEntry(next))?.focus();
        },
      };
    },
  });

export const moveToNextPartInjectable = getShortcut("move-to-next-part-of-window", false, 1);
export const moveToPreviousPartInjectable = getShortcut("move-to-previous-part", true, -1);
