import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { evaluateApart } from "./evaluate-apart.ts";

/** How long a page goes on as if it had the focus, in milliseconds. Its menus close as it goes. */
const longestPauseOfTool = 30_000;

/**
 * Notices when the user comes to a page: he clicks there, or begins to type. Who only types on in another program,
 * from which the tool has taken the keyboard, has his keys held back. The keys of tools are no part of it.
 */
const waitForUser = `((typesElsewhere) => {
  const types = ["keydown", "keypress", "keyup", "pointerdown"];
  let lastAt = performance.now();
  const hear = (event) => {
    const isPause = event.timeStamp > lastAt + 1500;
    lastAt = event.timeStamp;

    if (globalThis.isOstrelToolActing) {
      return;
    }

    if (typesElsewhere && event.type !== "pointerdown" && !isPause) {
      event.preventDefault();
      event.stopImmediatePropagation();

      return;
    }

    globalThis.isOstrelUserHere = true;

    for (const type of types) {
      removeEventListener(type, hear, true);
    }
  };

  globalThis.isOstrelUserHere = false;

  for (const type of types) {
    addEventListener(type, hear, true);
  }
})`;

/**
 * Does a tool's input in a window that behaves as if it had the focus. The keyboard stays where the user works: the
 * system gives it to each window that is clicked, and it goes back from there to another one of ours. To other programs
 * it can't be given back.
 */
export const leaveKeyboardToUserInjectable = make("leave-keyboard-to-user", (di) => {
  const { windows } = di.inject(desktopInjectionToken);
  /** The windows that only seem to have the focus, each with the timer that ends it. */
  const pretending = new Map<DesktopWindow, NodeJS.Timeout>();

  const pretend = (window: DesktopWindow, enabled: boolean) =>
    window.command("Emulation.setFocusEmulationEnabled", { enabled });

  const keepPretending = async (window: DesktopWindow, typesElsewhere: boolean) => {
    if (!pretending.has(window)) {
      await evaluateApart(window, { expression: `${waitForUser}(${typesElsewhere})` });
      await pretend(window, true);
    }

    clearTimeout(pretending.get(window));
    const end = () => {
      pretending.delete(window);
      void pretend(window, false).catch(noop);
    };
    pretending.set(window, setTimeout(end, longestPauseOfTool).unref());
  };

  const isUserIn = async (window: DesktopWindow): Promise<boolean> => {
    if (!pretending.has(window)) {
      return window.layout().isFocused;
    }

    const { result } = await evaluateApart(window, { expression: "globalThis.isOstrelUserHere" });

    return result.value === true;
  };

  return async <Result>(
    window: DesktopWindow,
    { type }: { readonly type?: unknown },
    input: () => Promise<Result>,
  ): Promise<Result> => {
    if (await isUserIn(window)) {
      return input();
    }

    const ofUser = windows.all().find((each) => each.layout().isFocused && !pretending.has(each));

    if (window.layout().state === "minimized") {
      await window.focus();
    }

    await keepPretending(window, !ofUser);

    try {
      return await input();
    } finally {
      if (type === "mousePressed") {
        await ofUser?.focus();
      }
    }
  };
});
