/*
 * Fills a dialog from top to bottom with title, message, the caller's content and a footer, where
 * Cancel comes before the accept button that the caller has made. Without a message, its paragraph
 * stays empty.
 */
import { element } from "./element.ts";

/** Lays out what open and save dialogs have in common. */
export const fillFileDialog = (
  dialog: HTMLDialogElement,
  options: {
    readonly title: string;
    readonly message: string | undefined;
    readonly content: readonly HTMLElement[];
    readonly accept: HTMLButtonElement;
    readonly cancel: () => void;
  },
) => {
  const { title, message = "", content, accept, cancel } = options;

  dialog.className = "file-dialog";
  dialog.ariaLabel = title;
  dialog.append(
    element("h1", {}, title),
    element("p", {}, message),
    ...content,
    element("footer", {}, element("button", { onclick: cancel }, "Cancel"), accept),
  );
};
