/*
 * Builds a small form in a modal dialog, whose promise gives the trimmed name on submission and
 * nothing on "Cancel".
 */
import { element } from "./element.ts";
import { openModal } from "./modal.ts";

/** Asks for the name of something new; gives nothing when the user thought better of it. */
export const askForName = (title: string, buttonLabel: string): Promise<string | undefined> =>
  openModal<string>((dialog, close) => {
    // `required` refuses an empty value and the pattern one of blanks only. The browser checks
    // both before it fires `submit`, so the trimmed name has a character.
    const name = element("input", { required: true, pattern: ".*\\S.*", ariaLabel: title });
    const form = element(
      "form",
      {
        onsubmit: (event) => {
          event.preventDefault();
          close(name.value.trim());
        },
      },
      element("h1", {}, title),
      name,
      element(
        "footer",
        {},
        element("button", { type: "button", onclick: () => close() }, "Cancel"),
        element("button", { className: "default" }, buttonLabel),
      ),
    );

    dialog.className = "name-dialog";
    dialog.ariaLabel = title;
    dialog.append(form);
    name.focus();
  });
