import type { MessageBoxOptions } from "../../contracts.ts";
import { element } from "./element.ts";
import { openModal } from "./modal.ts";

/**
 * Draws a message box above the page and gives the index of the chosen button, or `undefined` when
 * the signal took the box away. It needs nothing of the page, not even a connection.
 */
export const drawMessageBox = async (
  options: MessageBoxOptions,
  signal?: AbortSignal,
): Promise<number | undefined> => {
  if (signal?.aborted) {
    return undefined;
  }

  const { type, title = "", message, detail = "", buttons: texts = ["OK"] } = options;
  const { defaultButton = 0, cancelButton = texts.length - 1 } = options;
  const closing = new AbortController();

  const chosen = await openModal<number>((dialog, close) => {
    const buttons = texts.map((text, index) =>
      element(
        "button",
        { className: index === defaultButton ? "default" : "", onclick: () => close(index) },
        text,
      ),
    );
    const details = element("p", { className: "detail" }, detail);
    const text = element("div", { className: "text" }, element("h1", {}, message), details);

    dialog.className = "message-box";
    dialog.role = "alertdialog";
    dialog.ariaLabel = message;
    dialog.ariaDescribedByElements = [details];
    dialog.append(
      element("p", { className: "title" }, title),
      ...(type ? [element("i", { className: `badge ${type}` })] : []),
      text,
      element("footer", {}, ...buttons),
    );
    dialog.onkeydown = (event) => {
      if (event.key === "Enter" && !(event.target instanceof HTMLButtonElement)) {
        event.preventDefault();
        close(defaultButton);
      }
    };
    // What must be scrolled must be within reach of the keyboard.
    text.tabIndex = text.scrollHeight > text.clientHeight ? 0 : -1;
    buttons[defaultButton]?.focus();
    signal?.addEventListener("abort", () => close(), { signal: closing.signal });
  });

  closing.abort();

  return signal?.aborted ? undefined : (chosen ?? cancelButton);
};
