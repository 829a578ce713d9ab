import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { evaluateApart } from "./evaluate-apart.ts";

/** Hears clicks before the page does. Keys click, too. */
const watchClicks = `(() => {
  let isRefused = false;
  const refuse = (event) => {
    if (event.composedPath().some((node) => node instanceof Element && node.matches(${JSON.stringify(`[${Object.keys(forUserAlone)}]`)}))) {
      event.preventDefault();
      event.stopImmediatePropagation();
      isRefused = true;
    }
  };
  addEventListener("click", refuse, true);

  return { stop: () => { removeEventListener("click", refuse, true); return isRefused; } };
})()`;

/** Does a tool's input in a window. Where only the user may decide, its clicks do nothing but fail. */
export const keepFromDecidingForUser = async <Result>(
  window: DesktopWindow,
  input: () => Promise<Result>,
): Promise<Result> => {
  const { result: watch } = await evaluateApart(window, { expression: watchClicks });
  const [outcome] = await Promise.allSettled([input()]);
  const stopped = await window
    .command("Runtime.callFunctionOn", {
      ...(watch.objectId && { objectId: watch.objectId }),
      functionDeclaration: "function () { return this.stop(); }",
      returnByValue: true,
    })
    // The page may have gone by what the tool did there.
    .catch(() => undefined);

  if (stopped?.result.value === true) {
    throw new Error("Only the user can decide this. Ask them to click there themselves.");
  }

  if (outcome.status === "rejected") {
    throw outcome.reason;
  }

  return outcome.value;
};
