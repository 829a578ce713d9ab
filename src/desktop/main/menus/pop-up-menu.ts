import { unlessConnectionEnded } from "../../connection/peer.ts";
import type { MenuRole, MenuTemplate } from "../../contracts.ts";
import {
  type Point,
  type ShownEntry,
  type ShownMenu,
  showMenuName,
} from "../../menus/shown-menu.ts";
import { isCommand, type MenuCommand, type MenuTarget, runCommand } from "./menu-target.ts";

const roleLabels: Readonly<Record<MenuRole, string>> = {
  undo: "Undo",
  redo: "Redo",
  cut: "Cut",
  copy: "Copy",
  paste: "Paste",
  selectAll: "Select All",
  resetZoom: "Actual Size",
  zoomIn: "Zoom In",
  zoomOut: "Zoom Out",
  minimize: "Minimize",
  zoom: "Maximize",
  togglefullscreen: "Toggle Full Screen",
  toggleDevTools: "Toggle Developer Tools",
  back: "Back",
  forward: "Forward",
  front: "Bring All to Front",
  close: "Close Window",
  quit: "Quit",
};

/** What the page needs to know of a template, and the commands that its keys stand for. */
const describe = (template: MenuTemplate) => {
  const commands: MenuCommand[] = [];

  const show = (entry: MenuTemplate[number]): ShownEntry => {
    if (!isCommand(entry)) {
      return { type: "separator" };
    }

    return {
      type: "command",
      key: commands.push(entry) - 1,
      label: entry.label ?? (entry.role ? roleLabels[entry.role] : ""),
      isEnabled: entry.enabled ?? true,
      accelerator: entry.accelerator,
      submenu: entry.submenu?.map(show),
    };
  };

  return { entries: template.map(show), commands };
};

/**
 * Shows a menu in a window, where the pointer last was unless told otherwise. Resolves when it has
 * closed and the picked entry has been run:
 *
 *     await popUpMenu(target, [{ label: "Copy name", click: copyName }, { role: "close" }]);
 */
export const popUpMenu = async (
  target: MenuTarget,
  template: MenuTemplate,
  at?: Point,
): Promise<void> => {
  if (template.length === 0) {
    return;
  }

  const { entries, commands } = describe(template);
  const menu: ShownMenu = { entries, at };
  const key = await target.page.request(showMenuName, menu).catch(unlessConnectionEnded);
  const picked = commands.find((_, index) => index === key);

  if (picked) {
    runCommand(picked, target);
  }
};
