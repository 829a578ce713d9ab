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
  const heading = element("h1", {}, title);

  dialog.className = "file-dialog";
  dialog.ariaLabelledByElements = [heading];
  dialog.append(
    heading,
    element("p", {}, message),
    ...content,
    element("footer", {}, element("button", { onclick: cancel }, "Cancel"), accept),
  );
};
