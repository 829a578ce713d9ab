/*
 * Gives each window a lasting handle that can be started, closed and started again, while the
 * desktop window behind it comes and goes. What others may watch lives in MobX boxes, and current
 * holds the desktop window in use. The promise in start doubles as the token of a running start:
 * closing clears it, and the opening under way notices at its next check and gives up. Events and
 * results count only while they belong to the current window, so a late one can't disturb its
 * successor.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { connectionEnded } from "#desktop/connection/peer.ts";
import type { DesktopWindow, WindowLayout } from "#desktop/main/windows/desktop-window.ts";
import { createOstrelWindowInjectable, type OstrelWindow } from "./contracts.ts";
import { openShellWindowInjectable } from "./open-shell-window.ts";
import { placeWindowInjectable } from "./place-window.ts";

/** The windows that are open or about to be, also while they are still hidden. */
export const openWindowsInjectable = make("open-windows", () =>
  observable.set<OstrelWindow>([], { deep: false }),
);

export const createOstrelWindow = getInjectable({
  id: "create-ostrel-window",
  injectionToken: createOstrelWindowInjectable,
  instantiate: (di) => (options) => {
    const { id, resizable: isResizable, minWidth, minHeight, onClose } = options;
    const minimumSize = { width: minWidth, height: minHeight };
    const openWindows = di.inject(openWindowsInjectable);
    const canStealFocus = di.inject(
      environmentVariableInjectionToken2,
      "OSTREL_CAN_STEAL_APPLICATION_FOCUS",
    );

    const start = observable.box<Promise<void> | undefined>(undefined, { deep: false });
    const layout = observable.box<WindowLayout | undefined>(undefined, { deep: false });
    const isVisible = observable.box(false);
    const connectedPage = observable.box<object | undefined>(undefined, { deep: false });
    // Set from the moment a window is created, while its page still loads, until it is closed or
    // its start fails.
    let current: DesktopWindow | undefined;

    // Returns the handle to its state before the first start. One action covers it all, so
    // observers don't see a half-cleared window.
    const forget = () =>
      runInAction(() => {
        current = undefined;
        start.set(undefined);
        layout.set(undefined);
        isVisible.set(false);
        connectedPage.set(undefined);
        openWindows.delete(handle);
      });

    // Makes a newly created window the current one. The listeners stay on the window after it is
    // replaced, hence their comparison with current.
    const adopt = (window: DesktopWindow) =>
      runInAction(() => {
        current = window;
        layout.set(window.layout());
        window.on("layout", (changed) => {
          if (current === window) {
            runInAction(() => layout.set(changed));
          }
        });
        window.on("pageConnected", (page) => {
          if (current === window) {
            runInAction(() => connectedPage.set(page));
          }
        });
        window.on("pageGone", (page) => {
          // The next page may have come before.
          if (connectedPage.get() === page) {
            runInAction(() => connectedPage.set(undefined));
          }
        });
        window.on("close", () => {
          // True only when the window closed by itself or by its user. The handle's own close has
          // called forget before, so onClose isn't called twice.
          if (current === window) {
            forget();
            onClose?.();
          }
        });
      });

    const show = async () => {
      const window = current;

      if (!window) {
        throw new Error("Cannot show browserWindow, does not exist");
      }

      // Only the exact text "false" keeps the window in the background. An unset variable or any
      // other value lets it take the focus.
      await (canStealFocus.get() === "false" ? window.showInBackground() : window.show());

      // The window may have been closed while it was being shown.
      if (current === window) {
        runInAction(() => isVisible.set(true));
      }
    };

    // Opens and shows a window for one particular start. isWanted turns false as soon as the
    // handle is closed or started anew.
    const open = async (isWanted: () => boolean) => {
      let opened: DesktopWindow | undefined;

      const endUnlessWanted = () => {
        if (!isWanted()) {
          throw connectionEnded(`Window "${id}" was closed while it started`);
        }
      };

      try {
        await di.inject(openShellWindowInjectable)(options, (window) => {
          opened = window;
          // Checked before adopting, so a window made for an abandoned start doesn't become the
          // current one. It is already in opened, and is closed below.
          endUnlessWanted();
          adopt(window);
        });
        // Loading takes time, and by now current may be gone or belong to a newer start, which
        // show would then act on.
        endUnlessWanted();
        await show();
      } catch (error) {
        // An abandoned start must leave the shared state alone, as it may already describe the
        // next window.
        if (isWanted()) {
          forget();
        }

        await opened?.close();
        throw error;
      }
    };

    // For calls that make no sense without a window: they throw at once. The setters and focus
    // further down quietly do nothing instead.
    const getOpen = (purpose: string) => {
      if (!current) {
        throw new Error(`Tried to ${purpose} window "${id}" but the window was closed`);
      }

      return current;
    };

    const handle: OstrelWindow = {
      id,
      isVisible: computed(() => isVisible.get()),
      isStarting: computed(() => start.get() !== undefined),
      connectedPage: computed(() => connectedPage.get()),
      layout: computed(() => {
        const now = layout.get();

        return now && { ...now, isResizable, minimumSize };
      }),

      start: () => {
        const underWay = start.get();

        // Callers that come while a start is running share its promise, so only one window is
        // opened.
        if (underWay) {
          return underWay;
        }

        // Reads started, which gets its value only after open has run up to its first await. Open
        // must therefore not call this any earlier.
        const isThis = () => start.get() === started;
        // With a window at hand, starting only shows it again and loads nothing.
        const started: Promise<void> = (current ? show() : open(isThis)).finally(() => {
          // After a close or a failure, start is already cleared or holds a newer promise, which
          // must stay.
          if (isThis()) {
            runInAction(() => start.set(undefined));
          }
        });
        runInAction(() => {
          start.set(started);
          openWindows.add(handle);
        });

        return started;
      },
      show,
      close: async () => {
        // Both are read before forget clears them.
        const window = current;
        const wasOpen = openWindows.has(handle);
        // Comes before the window is closed, so that its close event finds another current and a
        // running start sees that it is no longer wanted.
        forget();

        // A handle that isn't open gets no onClose. While a start has no window yet, onClose is
        // still called, and the start closes its window itself once it has one.
        if (wasOpen) {
          onClose?.();
          await window?.close();
        }
      },

      send: ({ channel, data }) => getOpen("send message to").page.send(channel, data),
      reload: () => getOpen("reload").reload(),
      setBounds: async (bounds) => current?.setBounds(bounds),
      setState: async (state) => current?.setState(state),
      place: async (placement) => current && di.inject(placeWindowInjectable)(current, placement),
      focus: async () => current?.focus(),
    };

    return handle;
  },
});
