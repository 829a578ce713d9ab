import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { unsavedTextsRequest } from "../contracts.ts";

const longestWaitForPage = 3_000;

/** None for a page that has not loaded yet, or that hangs. */
const getUnsavedTexts = async ({ page }: DesktopWindow): Promise<readonly string[]> => {
  let names: readonly string[] = [];
  const answer = page.request(unsavedTextsRequest).then((found) => {
    names = found as readonly string[];
  });
  await waitAtMost(longestWaitForPage, answer);

  return names;
};

/** Asks the user before windows close with texts that he has typed and that are kept nowhere else. */
export const mayCloseInjectable = make("may-close", (di) => {
  const questions = new Map<DesktopWindow, Promise<boolean>>();

  const ask = async (window: DesktopWindow) => {
    const names = await getUnsavedTexts(window);

    if (names.length === 0) {
      return true;
    }

    await window.focus();
    const answer = await di.inject(desktopInjectionToken).ask(
      {
        type: "warning",
        message: `What you have typed in "${names.join('", "')}" isn't saved.`,
        buttons: ["Close without saving", "Cancel"],
        // One more key must not lose it.
        defaultButton: 1,
        cancelButton: 1,
      },
      { window },
    );

    return answer === 0;
  };

  /** Who closes a window once more is not asked twice. */
  const askOnce = (window: DesktopWindow) => {
    const question = questions.get(window) ?? ask(window).finally(() => questions.delete(window));
    questions.set(window, question);

    return question;
  };

  return async (windows: readonly DesktopWindow[]): Promise<boolean> => {
    for (const window of windows) {
      if (!(await askOnce(window))) {
        return false;
      }
    }

    return true;
  };
});
