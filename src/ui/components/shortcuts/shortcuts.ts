/*
 * Turns descriptions of keys and mouse buttons into predicates on events, and runs the shortcuts
 * whose predicate matches. One handler on the window serves both keydown and mouseup. It looks up
 * the matching shortcuts, lets the innermost scope that has any of them win, cancels the event's
 * default and invokes them with the data of that scope.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { isKeyOfCode } from "#core/utilities/page/keyboard.ts";
import { isFocusInModal, isModalShown } from "#ui/components/modals/modal.tsx";
import {
  getBindingInjectionToken,
  type KeyboardMouseShortcut,
  keyboardMouseShortcutInjectionToken,
  type MouseButton,
} from "./contracts.ts";
import { getScopesAround, type ShortcutScope } from "./scope.tsx";

const flagOfModifier = {
  command: "metaKey",
  option: "altKey",
  control: "ctrlKey",
  ctrl: "ctrlKey",
  alt: "altKey",
  shift: "shiftKey",
} as const;

const numberOfButton: Readonly<Record<MouseButton, number>> = { MouseBack: 3, MouseForward: 4 };

export const getBindingInjectable = provide(getBindingInjectionToken, (di) => {
  const isMac = di.inject(isMacInjectable);

  return (description) => {
    if ("mouse" in description) {
      const button = numberOfButton[description.mouse];

      return (event) => event instanceof MouseEvent && event.button === button;
    }

    const { code, ...modifiers } = isMac ? description.darwin : description.linuxOrWindows;
    const wanted = Object.entries(modifiers) as [keyof typeof flagOfModifier, boolean][];

    // Compares only the modifiers that the description names: true must be held and false must be
    // up, while one left out may be either.
    return (event) =>
      event instanceof KeyboardEvent &&
      isKeyOfCode(code, event) &&
      wanted.every(([modifier, isHeld]) => event[flagOfModifier[modifier]] === isHeld);
  };
});

type Act = { readonly invoke: KeyboardMouseShortcut["invoke"]; readonly data: unknown };

/** Those of the innermost scope that has any, or else those without a scope. A dialog has its own scopes only. */
const findActs = (
  shortcuts: readonly KeyboardMouseShortcut[],
  scopes: readonly ShortcutScope[],
): readonly Act[] => {
  // A shortcut without a scope has an undefined one, so this entry matches it. It comes last, so
  // that scopes around the target win.
  const ofWindow = isModalShown() ? [] : [{ id: undefined, data: undefined }];

  for (const { id, data } of [...scopes, ...ofWindow]) {
    const acts = shortcuts.filter(({ scope }) => scope === id);

    if (acts.length > 0) {
      return acts.map(({ invoke }) => ({ invoke, data }));
    }
  }

  return [];
};

export const listeningToShortcuts = getTemporalStartableStoppable({
  id: "listening-to-shortcuts",
  getStartAndGetStopper: (di) => {
    const run = di.inject(withOrphanPromiseForInjectionToken)("keyboard-mouse-shortcut")(
      ({ invoke, data }: Act) => invoke(data),
    );

    const act = (event: KeyboardEvent | MouseEvent) => {
      // The part of the page that the user is in goes first: an editor, a terminal or an open menu.
      if (event.defaultPrevented) {
        return;
      }

      // Injected for each event, so shortcuts that are registered or removed while listening count
      // from the next event on.
      const shortcuts = di
        .injectMany(keyboardMouseShortcutInjectionToken)
        .filter(({ binding }) => binding(event));

      if (shortcuts.length === 0) {
        return;
      }

      // With the focus outside an open modal, no scopes are passed, and findActs leaves out those
      // of the window too, so nothing runs.
      const isBehindDialog = isModalShown() && !isFocusInModal();
      const acts = findActs(
        shortcuts,
        getScopesAround(event.target instanceof Element && !isBehindDialog ? event.target : null),
      );

      if (acts.length > 0) {
        // Reached only when something will run, so other keys and buttons keep their usual effect
        // in the browser.
        event.preventDefault();
        acts.forEach(run);
      }
    };

    return () => {
      const listening = new AbortController();

      for (const type of ["keydown", "mouseup"] as const) {
        window.addEventListener(type, act, { signal: listening.signal });
      }

      // One signal removes both listeners.
      return () => listening.abort();
    };
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
