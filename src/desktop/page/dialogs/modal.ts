import { modalElementName } from "../../dialogs/requests.ts";
import { menuAttribute } from "../../menus/shown-menu.ts";
import { findText } from "../menus/text-under-pointer.ts";
import { keepTabInside } from "./keep-tab-inside.ts";
import { guardDialog, leaveTypingOut } from "./leave-typing-out.ts";
import { styles } from "./styles.ts";

/** What the page would take for its own: shortcuts, clicks beside its menus, focus that left its dialogs. */
const heardByPage = [
  "keydown",
  "keyup",
  "pointerdown",
  "pointerup",
  "mousedown",
  "mouseup",
  "click",
  "contextmenu",
  "focusin",
  "focusout",
  "copy",
  "cut",
  "paste",
] as const;

/** Whether a dialog or menu of ours is open, and so has the keyboard for itself. */
export const isModalOpen = () => document.querySelector(modalElementName) !== null;

/**
 * Opens a dialog above everything in the page, out of reach of its styles, and fills it. Gives what
 * `close` was called with, which for the Escape key is nothing. The focus returns to where it was.
 */
export const openModal = <Answer>(
  fill: (dialog: HTMLDialogElement, close: (answer?: Answer) => void) => void,
): Promise<Answer | undefined> =>
  new Promise((resolve) => {
    const host = document.createElement(modalElementName);
    const dialog = document.createElement("dialog");
    const root = host.attachShadow({ mode: "closed" });
    root.adoptedStyleSheets = [styles];
    root.append(dialog);

    for (const type of heardByPage) {
      host.addEventListener(type, (event) => event.stopPropagation());
    }

    dialog.addEventListener("keydown", (event) => {
      if (event.key === "Tab") {
        keepTabInside(dialog, event);
      } else if (event.key === "Escape" && !event.isComposing) {
        // By itself, the browser closes with it all dialogs that opened since the user last did something.
        event.preventDefault();
        dialog.close();
      } else if (event.key === "Enter" && event.repeat) {
        // A key held since before the dialog opened is no answer to it.
        event.preventDefault();
      }
    });
    dialog.addEventListener("contextmenu", findText);

    let given: Answer | undefined;

    dialog.addEventListener("close", () => {
      host.remove();
      resolve(given);
    });

    document.documentElement.append(host);
    dialog.showModal();
    fill(dialog, (answer) => {
      if (dialog.open) {
        given = answer;
        dialog.close();
      }
    });

    // Who knows a menu by heart goes through it faster than he sees it.
    const guard = host.hasAttribute(menuAttribute) ? leaveTypingOut : guardDialog;
    dialog.addEventListener("close", guard(dialog));
  });
