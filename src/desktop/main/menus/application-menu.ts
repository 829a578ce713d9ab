import type { Services } from "../../connection/services.ts";
import type { MenuRole, MenuTemplate } from "../../contracts.ts";
import { type Point, pressedAcceleratorName, setAcceleratorsName } from "../../menus/shown-menu.ts";
import { isCommand, type MenuCommand, type MenuTarget, runCommand } from "./menu-target.ts";
import { popUpMenu } from "./pop-up-menu.ts";

/** The menu that all windows share. Its accelerators work in each of them. */
export type ApplicationMenu<Window> = {
  readonly set: (template: MenuTemplate) => void;
  /** Gives a window's new page the accelerators. */
  readonly tell: (window: Window) => void;
  readonly popUp: (window: Window, at?: Point) => Promise<void>;
};

/** Browsers do these by themselves on their usual keys, and better than a detour could. */
const rolesOfBrowser: ReadonlySet<MenuRole | undefined> = new Set<MenuRole>([
  "undo",
  "redo",
  "cut",
  "copy",
  "paste",
  "selectAll",
  "resetZoom",
  "zoomIn",
  "zoomOut",
  "toggleDevTools",
]);

const commandsWithAccelerator = (template: MenuTemplate): readonly MenuCommand[] =>
  template
    .filter(isCommand)
    .filter(({ enabled = true }) => enabled)
    .flatMap((command) => [command, ...commandsWithAccelerator(command.submenu ?? [])])
    // Pages know where "-" stands on the keyboard, and so whether the browser zooms out by it.
    .filter(
      ({ accelerator, role }) => accelerator && (!rolesOfBrowser.has(role) || role === "zoomOut"),
    );

export const createApplicationMenu = <Window extends MenuTarget>(
  services: Services<Window>,
  windows: () => readonly Window[],
): ApplicationMenu<Window> => {
  let menu: MenuTemplate = [];
  let commands: readonly MenuCommand[] = [];

  const tell = ({ page }: Window) =>
    page.send(
      setAcceleratorsName,
      commands.map(({ accelerator }) => accelerator),
    );

  const set = (template: MenuTemplate) => {
    menu = template;
    commands = commandsWithAccelerator(template);
    windows().forEach(tell);
  };

  services.onMessage(pressedAcceleratorName, (pressed, window) => {
    const command = commands.find(({ accelerator }) => accelerator === pressed);

    if (command) {
      runCommand(command, window);
    }
  });

  return {
    set,
    tell,
    popUp: (window, at) => popUpMenu(window, menu, at),
  };
};
