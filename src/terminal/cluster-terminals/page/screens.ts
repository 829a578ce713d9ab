import { getInjectable } from "#core/container/injectable.ts";
import type { TerminalScreen } from "#terminal/emulator/contracts.ts";

// A page that is loaded anew finds here what its terminals had shown. The storage ends with the window.

const keyOfScreen = (tabId: string) => `${tabId}:screen`;
const keyOfLastData = (tabId: string) => `${tabId}:last-data`;

export const terminalScreensInjectable = getInjectable({
  id: "terminal-screens",
  causesSideEffects: true,
  instantiate: () => {
    const store = (key: string, text: string) => {
      try {
        sessionStorage.setItem(key, text);
      } catch {
        // It is full. The terminal itself goes on.
        sessionStorage.removeItem(key);
      }
    };

    return {
      store: (tabId: string, { data }: TerminalScreen) => store(keyOfScreen(tabId), data),

      /** For a window that ends before it could store the screen. */
      storeLastData: (tabId: string, data: string) => store(keyOfLastData(tabId), data),

      take: (tabId: string): string | undefined => {
        const screen = sessionStorage.getItem(keyOfScreen(tabId));
        sessionStorage.removeItem(keyOfScreen(tabId));

        return screen ?? sessionStorage.getItem(keyOfLastData(tabId)) ?? undefined;
      },

      forget: (tabId: string) => {
        sessionStorage.removeItem(keyOfScreen(tabId));
        sessionStorage.removeItem(keyOfLastData(tabId));
      },
    };
  },
});
