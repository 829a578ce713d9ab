/*
 * Keeps the set of focused windows up to date from window events and derives a single boolean from
 * it, which changes only when the set becomes empty or stops being so.
 */
import { computed } from "mobx";
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";

/** Whether one of our windows has the focus. */
export const userIsPresentInjectable = make("user-is-present", (di) => {
  const { windows } = di.inject(desktopInjectionToken);
  const focused = createObservableSet<DesktopWindow>();

  const follow = (window: DesktopWindow) => {
    const take = () => focused.add(window);
    const leave = () => focused.delete(window);

    // A window that has the focus already may send no "focus" event until it loses it, so its
    // present state is read first.
    if (window.layout().isFocused) {
      take();
    }

    window.on("focus", take);
    window.on("blur", leave);
    // Without this, a window closed while focused could stay in the set and keep the user present.
    window.on("close", leave);
  };

  windows.all().forEach(follow);
  windows.on("opened", follow);

  return computed(() => focused.size > 0);
});
