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
      const fields = [...document.querySelectorAll<HTMLElement>(".ListSearch input")];
      const own = fields.find((field) =>
        field.closest(".ItemListLayout")?.contains(document.activeElement),
      );

      (own ?? fields[0])?.focus();
    },
  }),
});
