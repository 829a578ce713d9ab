import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getBindingInjectionToken,
  type KeyboardMouseShortcut,
  keyboardMouseShortcutInjectionToken,
} from "./contracts.ts";

/** The input in view that was given this `focusableId`: of several, the one nearest to the focus. */
const findFocusable = (focusableId: string): HTMLElement | undefined => {
  const selector = `[data-focusable-handle="${CSS.escape(focusableId)}"]`;
  const shown = [...document.querySelectorAll<HTMLElement>(selector)].filter((element) =>
    element.checkVisibility(),
  );

  for (let part = document.activeElement; part; part = part.parentElement) {
    const near = shown.find((element) => part?.contains(element));

    if (near) {
      return near;
    }
  }

  return shown[0];
};

/** Focuses the input that was given this `focusableId`, if it is in view. */
export const focusElementByIdInjectionToken =
  getServiceInjectionToken<(focusableId: string) => void>("focus-element-by-id");

export const focusElementByIdInjectable = getInjectable({
  id: "focus-element-by-id",
  injectionToken: focusElementByIdInjectionToken,
  causesSideEffects: true,
  instantiate: () => (focusableId) => findFocusable(focusableId)?.focus(),
});

/** The shortcut by which users look for something: Control and F, or Command and F on a Mac. */
export const focusElementOnSearchBindingInjectable = make(
  "focus-element-on-search-binding",
  (di) => {
    const binding = di.inject(getBindingInjectionToken)({
      darwin: { command: true, option: false, code: "KeyF" },
      linuxOrWindows: { ctrl: true, alt: false, code: "KeyF" },
    });
    const focusElementById = di.inject(focusElementByIdInjectionToken);

    return (focusableId: string, scope: string): KeyboardMouseShortcut => ({
      // Where there is nothing to search in, the key is left to what stands around it.
      binding: (event) => binding(event) && findFocusable(focusableId) !== undefined,
      invoke: () => focusElementById(focusableId),
      scope,
    });
  },
);

/**
 * Takes the user to a search field from wherever the focus is in a part of the page:
 *
 *     getShortcutForFocusingFocusableItemBunch({ scope: "dock-view", focusableId: "log-search" })
 */
export const getShortcutForFocusingFocusableItemBunch = ({
  scope,
  focusableId,
}: {
  readonly scope: string;
  readonly focusableId: string;
}) =>
  getInjectableBunch({
    shortcut: getInjectable({
      id: `shortcut-for-focusing-focusable-item-${focusableId}-in-${scope}`,
      injectionToken: keyboardMouseShortcutInjectionToken,
      instantiate: (di) => di.inject(focusElementOnSearchBindingInjectable)(focusableId, scope),
    }),
  });
