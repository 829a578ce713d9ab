import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { closeSelectedTabInjectionToken } from "../contracts.ts";

export const closeSelectedTabShortcutInjectable = getInjectable({
  id: "close-selected-tab-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  // Sub-windows are closed by these keys.
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, shift: false, code: "KeyW" },
      linuxOrWindows: { ctrl: true, shift: false, alt: false, code: "KeyW" },
    }),
    invoke: () => di.inject(closeSelectedTabInjectionToken)(),
  }),
});
