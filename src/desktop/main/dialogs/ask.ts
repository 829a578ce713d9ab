import { setTimeout } from "node:timers/promises";
import { unlessConnectionEnded } from "../../connection/peer.ts";
import type { MessageBoxOptions } from "../../contracts.ts";
import { findDisplay, fitInto } from "../../displays.ts";
import type { DesktopWindow } from "../windows/desktop-window.ts";
import type { Windows } from "../windows/windows.ts";
import { showMessageBox } from "./message-box.ts";

/** In milliseconds. Who asks may then try again. */
const loadingTimeLimit = 15_000;
const size = { width: 460, height: 220 };

/** A small window in the middle of the main display, with nothing in it but the question. */
const openMessageWindow = async (windows: Windows) => {
  const display = findDisplay(size, await windows.displays());
  const window = await windows.open({
    address: "/message.html",
    bounds: display ? fitInto(display, size) : { ...size, x: 0, y: 0 },
    isResizable: false,
  });
  const isThere = await Promise.race([
    new Promise<boolean>((resolve) => {
      window.on("pageConnected", () => resolve(true));
      window.on("processGone", () => resolve(false));
      window.on("close", () => resolve(false));
    }),
    setTimeout(loadingTimeLimit, false, { ref: false }),
  ]);

  if (!isThere) {
    void window.close();
    throw new Error("The window of a question did not load");
  }

  await window.show();

  return window;
};

/**
 * Asks the user something, and gives the index of the button he chose: in the given window if its page
 * answers, else in a window of its own, so that it works before any page exists and when one hangs.
 * Closing the window is the cancel button. Gives `undefined` when the signal took the question back.
 */
export const createAsk =
  (windows: Windows) =>
  async (
    options: MessageBoxOptions,
    { window, signal }: { readonly window?: DesktopWindow; readonly signal?: AbortSignal } = {},
  ): Promise<number | undefined> => {
    const { buttons = ["OK"], cancelButton = buttons.length - 1 } = options;
    const asking = window?.isAnswering() ? window : await openMessageWindow(windows);

    try {
      return await showMessageBox(asking.page, options, signal);
    } catch (error) {
      unlessConnectionEnded(error);
      return cancelButton;
    } finally {
      if (asking !== window) {
        await asking.close();
      }
    }
  };
