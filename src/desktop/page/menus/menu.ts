import { acceleratorText } from "../../menus/accelerator.ts";
import { menuAttribute, type Point, type ShownEntry } from "../../menus/shown-menu.ts";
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

  const { key, label, accelerator, isEnabled, submenu } = entry;
  const button = element(
    "button",
    { role: "menuitem", disabled: !isEnabled, onclick: () => pick(key) },
    element("span", {}, label),
    element("kbd", {}, accelerator ? acceleratorText(accelerator) : ""),
  );

  if (!submenu) {
    return [button];
  }

  const drawn = drawEntries(submenu, pick);
  drawn.ariaLabel = label;
  drawn.ontoggle = ({ newState }) => {
    button.ariaExpanded = String(newState === "open");
  };
  button.ariaHasPopup = "menu";
  button.ariaExpanded = "false";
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
    const corner = element("span", { className: "corner" });
    corner.style.left = `${at.x}px`;
    corner.style.top = `${at.y}px`;

    const closeBeside = ({ target }: Event) => {
      if (target === dialog) {
        close();
      }
    };

    dialog.className = "menus";
    (dialog.getRootNode() as ShadowRoot).host.toggleAttribute(menuAttribute, true);
    dialog.append(corner, menu);
    dialog.onkeydown = createKeyListener();
    dialog.onpointermove = followPointer;
    dialog.onclick = closeBeside;
    dialog.onmousedown = (event) => {
      // Pressing the mouse would take away the selection that the menu is about.
      event.preventDefault();

      if (event.button === 2) {
        // At once, for the same press to open the menu of what lies there.
        closeBeside(event);
      }
    };
    // Other popovers and dialogs that open close this one.
    menu.ontoggle = ({ newState }) => {
      if (newState === "closed") {
        close();
      }
    };
    menu.showPopover({ source: corner });
    menu.focus();
    window.addEventListener("blur", () => close(), { signal: closing.signal });
  });

  closing.abort();

  return picked;
};
