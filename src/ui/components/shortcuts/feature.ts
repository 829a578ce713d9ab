import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import {
  focusElementByIdInjectable,
  focusElementOnSearchBindingInjectable,
} from "./focus-shortcuts.ts";
import { keepingFocus } from "./keep-focus.ts";
import { pastingAtPointer } from "./paste-at-pointer.ts";
import { getBindingInjectable, listeningToShortcuts } from "./shortcuts.ts";

/** Lets features act on keys and mouse buttons, and users do without a mouse. */
export const keyboardMouseShortcutsFeature = getFeature({
  id: "keyboard-mouse-shortcuts",
  register: (di) =>
    di.register(getBindingInjectable, keepingFocus, listeningToShortcuts, pastingAtPointer),
  dependencies: [applicationFeature, utilityFeature, varsFeature],
});

/** Whoever takes users to an input by a shortcut depends on it. */
export const reusableKeyboardShortcutsFeature = getFeature({
  id: "reusable-keyboard-shortcuts",
  register: (di) => di.register(focusElementByIdInjectable, focusElementOnSearchBindingInjectable),
  dependencies: [keyboardMouseShortcutsFeature],
});
