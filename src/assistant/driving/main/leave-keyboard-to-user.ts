import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { evaluateApart } from "./evaluate-apart.ts";

/** How long a page goes on as if it had the focus, in milliseconds. Its menus close as it goes. */
const longestPauseOfTool = 30_000;

/**
 * Lets no key into the page of who types on in another program, until he has paused or clicks here. The keys of tools
 * are no part of it.
 */
const holdKeysBack = `(() => {
  const types = ["keydown", "keypress", "keyup", "pointerdown"];
  let lastAt = performance.now();
  const hold = (event) => {
    if (globalThis.isOstrelToolActing) {
      return;
    }

    if (event.type === "pointerdown" || event.timeStamp > lastAt + 1500) {
      for (const type of types) {
        removeEventListener(type, hold, true);
      }

      return;
    }

    lastAt = event.timeStamp;
    event.preventDefault();
    event.stopImmediatePropagation();
  };

  for (const type of types) {
    addEventListener(type, hold, true);
  }
})()`;

/**
 * Does a tool's input in a window that behaves as if it had the focus. The keyboard stays where the user works: the
 * system gives it to each window that is clicked, and it goes back from there to another one of ours. From other
 * programs it can't be told, nor given back.
 */
export const leaveKeyboardToUserInjectable = make("leave-keyboard-to-user", (di) => {
  const { windows } = di.inject(desktopInjectionToken);
  /** The windows that only seem to have the focus. */
  const pretending = new Map<DesktopWindow, NodeJS.Timeout>();

  const pretend = (window: DesktopWindow, enabled: boolean) =>
    window.command("Emulation.setFocusEmulationEnabled", { enabled });

  const keepPretending = async (window: DesktopWindow) => {
    clearTimeout(pretending.get(window));
    const end = () => {
      pretending.delete(window);
      void pretend(window, false).catch(noop);
    };
    pretending.set(window, setTimeout(end, longestPauseOfTool).unref());
    await pretend(window, true);
  };

  return async <Result>(
    window: DesktopWindow,
    { type }: { readonly type?: unknown },
    input: () => Promise<Result>,
  ): Promise<Result> => {
    const ofUser = windows.all().find((each) => each.layout().isFocused && !pretending.has(each));

    if (ofUser === window) {
      return input();
    }

    if (window.layout().state === "minimized") {
      await window.focus();
    }

    await keepPretending(window);

    try {
      return await input();
    } finally {
      if (type === "mousePressed") {
        await (ofUser ? ofUser.focus() : evaluateApart(window, { expression: holdKeysBack }));
      }
    }
  };
});
