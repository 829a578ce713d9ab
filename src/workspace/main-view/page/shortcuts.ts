/*
 * Binds keys to closing the selected tab and to stepping through the tabs of its group. The
 * shortcuts are registered for the application window only, with separate bindings for macOS and
 * for the other platforms. They look up the tabs when the keys are pressed, so they act on the
 * state of that moment.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { closeSelectedTabInjectionToken, focusViewInFrontInjectionToken } from "../contracts.ts";
import { mainViewInjectable } from "./main-view.ts";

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

/** Leads through the tabs of the group that the user is in, and round again. */
const getMoveShortcut = (id: string, code: string, shift: boolean, step: 1 | -1) =>
  getInjectable({
    id,
    injectionToken: keyboardMouseShortcutInjectionToken,
    tags: [applicationWindowOnly],
    instantiate: (di) => ({
      binding: di.inject(getBindingInjectionToken)({
        darwin: { control: true, shift, code },
        linuxOrWindows: { ctrl: true, alt: false, shift, code },
      }),
      invoke: () => {
        const { selectedTab, visibleTabs, select } = di.inject(mainViewInjectable);
        const current = selectedTab.get();
        // With no tab selected, no group matches and the list is empty. The remainder below is
        // then NaN, which at() treats as 0, so next is undefined and nothing gets selected.
        const tabs = visibleTabs.get().filter(({ groupId }) => groupId === current?.groupId);
        // Wraps round at both ends. Of three tabs, the last one leads to (2 + 1) % 3 = 0, the
        // first. Going back from the first gives -1 % 3 = -1, which at() counts from the end, so
        // it is the last.
        const next = tabs.at((tabs.findIndex(({ id }) => id === current?.id) + step) % tabs.length);

        // The dock below changes with the tab, and would keep whoever came from there.
        di.inject(focusViewInFrontInjectionToken)();

        return next && select(next.id);
      },
    }),
  });

export const nextTabShortcutInjectable = getMoveShortcut("next-tab", "Tab", false, 1);
export const previousTabShortcutInjectable = getMoveShortcut("previous-tab", "Tab", true, -1);
/**
 * The Tab key needs Shift to go back, whereas the page keys have one key for each direction, so
 * shift is false for both of them.
 */
export const pageDownShortcutInjectable = getMoveShortcut("page-down-tab", "PageDown", false, 1);
export const pageUpShortcutInjectable = getMoveShortcut("page-up-tab", "PageUp", false, -1);
