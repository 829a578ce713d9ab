import { getInjectable } from "#core/container/injectable.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";

/** Control and F take the user to the search of the list that he is in, or of the first in view. */
export const searchShortcutInjectable = getInjectable({
  id: "list-search-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  instantiate: (di) => ({
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, option: false, code: "KeyF" },
      linuxOrWindows: { ctrl: true, alt: false, code: "KeyF" },
    }),
    invoke: () => {
      // Those of tabs that are not shown are in the page as well.
      const fields = [...document.querySelectorAll<HTMLInputElement>(".ListSearch input")].filter(
        (field) => field.checkVisibility(),
      );
      const own = fields.find((field) =>
        field.closest(".ItemListLayout")?.contains(document.activeElement),
      );

      const field = own ?? fields[0];
      field?.focus();
      // What was searched for last is still there, and goes as soon as the user types.
      field?.select();
    },
  }),
});
