import { copyingEventName, forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { modalElementName } from "#desktop/dialogs/requests.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { menuAttribute } from "#desktop/menus/shown-menu.ts";
import { evaluateApart } from "./evaluate-apart.ts";

type Refusal = "clipboard" | "decision" | "menu" | "terminal";

const refusals: Readonly<Record<Refusal, string>> = {
  clipboard: "Only the user copies and pastes. Type the text instead.",
  decision: "Only the user can decide this. Ask them to do it there themselves.",
  menu: "A menu of the application is open, from which only the user chooses. Press Escape to close it.",
  terminal: "Only the user types and clicks in terminals. Click elsewhere first.",
};

const marked = `[${Object.keys(forUserAlone)}]`;
const menu = `${modalElementName}[${menuAttribute}]`;

/**
 * Hears what the input does before the page does. Only that: the user may press a key or his mouse at the same time.
 * A question to him alone has the whole window until he has answered it, and so has the choice of his files. A menu of
 * the application has it until somebody closes it.
 */
const watch = `((input) => {
  const isOfMouse = "x" in input;
  const clipboardTypes = ["copy", "cut", "paste", "${copyingEventName}"];
  let refusal;
  const find = (node) =>
    node?.closest?.(".xterm") ? "terminal"
      : node?.closest?.("${marked}") || document.querySelector("${marked}[aria-modal], ${modalElementName}:not(${menu})") ? "decision"
      : document.querySelector("${menu}") && input.key !== "Escape" ? "menu"
      : undefined;
  const isOfTool = ({ clientX, clientY, detail, key }) =>
    isOfMouse ? Math.abs(clientX - input.x) < 2 && Math.abs(clientY - input.y) < 2
      : key === undefined ? !detail : key === input.key;
  const refuse = (event) => {
    const found = clipboardTypes.includes(event.type) ? "clipboard" : isOfTool(event) && find(event.target);

    if (!found || (found === "decision" && event.type === "wheel")) {
      return;
    }

    refusal = found;
    event.preventDefault();
    event.stopImmediatePropagation();

    if (event.type === "focusin") {
      event.target.blur();
      event.relatedTarget?.focus();
    }
  };
  const types = clipboardTypes.concat(isOfMouse
    ? ["pointermove", "mousemove", "pointerdown", "mousedown", "pointerup", "mouseup", "click", "dblclick", "auxclick", "contextmenu", "wheel", "dragstart", "dragenter", "dragover", "drop"]
    : ["keydown", "keypress", "keyup", "click", "focusin"]);

  globalThis.isOstrelToolActing = true;

  for (const type of types) {
    addEventListener(type, refuse, { capture: true, passive: false });
  }

  return {
    refusal: isOfMouse ? undefined : find(document.activeElement),
    stop: () => {
      globalThis.isOstrelToolActing = false;

      for (const type of types) {
        removeEventListener(type, refuse, true);
      }

      return refusal;
    },
  };
})`;

/**
 * Does a tool's input in a window. What only the user may decide, and his terminals, take no click, key, drag or focus
 * of it: it fails there.
 */
export const keepFromDecidingForUser = async <Result>(
  window: DesktopWindow,
  input: object,
  dispatch: () => Promise<Result>,
): Promise<Result> => {
  const { result: watching } = await evaluateApart(window, {
    expression: `${watch}(${JSON.stringify(input)})`,
  });
  const call = (functionDeclaration: string) =>
    window
      .command("Runtime.callFunctionOn", {
        ...(watching.objectId && { objectId: watching.objectId }),
        functionDeclaration,
        returnByValue: true,
      })
      .then(({ result }) => result.value as Refusal | undefined)
      // The page may have gone by what the tool did there.
      .catch(() => undefined);

  const refusedAtOnce = await call("function () { return this.refusal; }");
  const [outcome] = await Promise.allSettled([refusedAtOnce ? undefined : dispatch()]);
  const refusal = (await call("function () { return this.stop(); }")) ?? refusedAtOnce;

  if (refusal) {
    throw new Error(refusals[refusal]);
  }

  if (outcome.status === "rejected") {
    throw outcome.reason;
  }

  return outcome.value as Result;
};
