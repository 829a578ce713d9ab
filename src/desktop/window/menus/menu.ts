/*
 * Draws a menu as nested popovers inside a modal and resolves to the key of the picked entry, or
 * to undefined when it is dismissed. `drawEntries` and `drawEntry` call each other to build
 * submenus of any depth, handing down one `pick` function that closes the modal.
 */
import { acceleratorText } from "../../menus/accelerator.ts";
import type { Point, ShownEntry } from "../../menus/shown-menu.ts";
import { element } from "../dialogs/element.ts";
import { openModal } from "../dialogs/modal.ts";
import { createKeyListener, enterSubmenu, followPointer } from "./menu-navigation.ts";

const drawEntries = (entries: readonly ShownEntry[], pick: (key: number) => void) =>
  element(
    "div",
    { role: "menu", popover: "auto", tabIndex: -1 },
    ...entries.flatMap((entry) => drawEntry(entry, pick)),
  );

const drawEntry = (entry: ShownEntry, pick: (key: number) => void): readonly HTMLElement[] => {
  if (entry.type === "separator") {
    return [element("hr", {})];
  }

  const { key, label, accelerator, toolTip = "", isEnabled, submenu } = entry;
  const button = element(
    "button",
    { role: "menuitem", disabled: !isEnabled, title: toolTip, onclick: () => pick(key) },
    element("span", {}, label),
    element("kbd", {}, accelerator ? acceleratorText(accelerator) : ""),
  );

  if (!submenu) {
    return [button];
  }

  // The submenu is placed right after its button, inside the parent popover, so opening it does
  // not close the parent.
  const drawn = drawEntries(submenu, pick);
  drawn.ariaLabel = label;
  drawn.ontoggle = ({ newState }) => {
    button.ariaExpanded = String(newState === "open");
  };
  button.ariaHasPopup = "menu";
  button.ariaExpanded = "false";
  // Replaces the handler set above, so an entry with a submenu opens it instead of picking its own
  // key.
  button.onclick = () => enterSubmenu(button);

  return [button, drawn];
};

/** Draws a menu at a place in the page. Gives the key of the picked entry when it has closed. */
export const drawMenu = async (
  entries: readonly ShownEntry[],
  at: Point,
): Promise<number | undefined> => {
  const closing = new AbortController();

  const picked = await openModal<number>((dialog, close) => {
    const menu = drawEntries(entries, close);
    // An element at the given point that serves as the popover's anchor.
    const corner = element("span", { className: "corner" });
    corner.style.left = `${at.x}px`;
    corner.style.top = `${at.y}px`;

    dialog.className = "menus";
    dialog.append(corner, menu);
    dialog.onkeydown = createKeyListener();
    dialog.onpointermove = followPointer;
    // Pressing the mouse here would take away the selection that the menu is about.
    dialog.onmousedown = (event) => event.preventDefault();
    // Has to follow the append, as a popover outside the document cannot be shown.
    menu.showPopover({ source: corner });
    menu.focus();
    // The browser closes popovers on a click outside.
    menu.ontoggle = ({ newState }) => newState === "closed" && close();
    window.addEventListener("blur", () => close(), { signal: closing.signal });
  });

  // Removes the blur listener, which would otherwise stay on the window after each menu.
  closing.abort();

  return picked;
};
