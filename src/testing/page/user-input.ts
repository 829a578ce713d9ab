/*
 * Turns user gestures into functions that return promises, all bound to one element. Each asks
 * `getElement` for its target when it is called, then performs the gesture inside `act`.
 */
import { userEvent, utils } from "vitest/browser";
import { act } from "./act.ts";

/** Pastes as from the clipboard, which the test's browser shares with everybody on this machine. */
const paste = (text: string) => {
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", text);
  // False if a listener prevented the default, and undefined if nothing has the focus. A scripted
  // paste event inserts no text by itself, so the insertion below has to follow unless the page
  // took over.
  const isLeftToPage = document.activeElement?.dispatchEvent(
    new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
  );

  if (isLeftToPage) {
    document.execCommand("insertText", false, text);
  }
};

const focus = (element: HTMLElement) => {
  element.focus();

  // The browser ignores `focus()` silently on an element that can't take it, such as a plain div,
  // so the outcome is checked.
  if (document.activeElement !== element) {
    const markup = utils.prettyDOM(element, Number.POSITIVE_INFINITY, { highlight: false });
    throw new Error(`The following is not focusable:\n${markup.replaceAll(/^/gm, "  ")}`);
  }
};

/** The user's ways with an element. The components show the outcome once the promise is fulfilled. */
export const getUserInput = (getElement: (action: string) => HTMLElement) => {
  const input =
    <Arguments extends readonly unknown[]>(
      action: string,
      perform: (element: HTMLElement, ...args: Arguments) => unknown,
    ) =>
    (...args: Arguments): Promise<void> => {
      // Runs before there is a promise, so a missing element throws at the call itself.
      const element = getElement(action);

      return act(() => perform(element, ...args));
    };

  return {
    click: input("click", (element) => userEvent.click(element)),
    doubleClick: input("dblClick", (element) => userEvent.dblClick(element)),
    rightClick: input("rightClick", (element) => userEvent.click(element, { button: "right" })),
    middleClick: input("middleClick", (element) => userEvent.click(element, { button: "middle" })),
    hover: input("hover", (element) => userEvent.hover(element)),
    unhover: input("unhover", (element) => userEvent.unhover(element)),
    focus: input("focus", focus),
    scroll: input("scroll", (element) => element.dispatchEvent(new Event("scroll"))),
    clear: input("clear", (element) => userEvent.clear(element)),
    type: input("type", (element, text: string) => userEvent.type(element, text)),
    paste: input("paste", async (element, text: string) => {
      // The click moves the focus, and `paste` sends its event to whatever has the focus.
      await userEvent.click(element);
      paste(text);
    }),
  };
};
