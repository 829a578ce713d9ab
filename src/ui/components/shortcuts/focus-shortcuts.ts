import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getBindingInjectionToken,
  type KeyboardMouseShortcut,
  keyboardMouseShortcutInjectionToken,
} from "./contracts.ts";

/** Focuses the input that was given this `focusableId`, if it is in the page. */
export const focusElementByIdInjectionToken =
  getServiceInjectionToken<(focusableId: string) => void>("focus-element-by-id");

export const focusElementByIdInjectable = getInjectable({
  id: "focus-element-by-id",
  injectionToken: focusElementByIdInjectionToken,
  causesSideEffects: true,
  instantiate: () => (focusableId) =>
    document
      .querySelector<HTMLElement>(`[data-focusable-handle="${CSS.escape(focusableId)}"]`)
      ?.focus(),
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
      binding,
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
