import { getInjectable } from "#core/container/injectable.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { dockInjectable } from "./docks.ts";

/** Around the dock itself, and not its tabs that are shown elsewhere. */
export const stripShortcutScope = "dock";

/** Terminals take the keys for themselves on Linux and Windows, where they delete a word in a shell. */
export const closeSelectedDockTabShortcutInjectable = getInjectable({
  id: "close-selected-dock-tab-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  instantiate: (di) => ({
    scope: stripShortcutScope,
    binding: di.inject(getBindingInjectionToken)({
      darwin: { command: true, shift: false, code: "KeyW" },
      linuxOrWindows: { ctrl: true, shift: false, alt: false, code: "KeyW" },
    }),
    invoke: async (dockId) => {
      const { selectedTab, close } = di.inject(dockInjectable, dockId as string);
      const tab = selectedTab.get();
      await (tab && close([tab.id]));
    },
  }),
});
