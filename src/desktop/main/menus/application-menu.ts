import type { Release } from "../../connection/services.ts";
import type { MenuRole, MenuTemplate } from "../../contracts.ts";
import {
  type Point,
  pressedAcceleratorsName,
  setAcceleratorsName,
} from "../../menus/shown-menu.ts";
import {
  ignoreGonePage,
  isCommand,
  type MenuCommand,
  type MenuTarget,
  runCommand,
} from "./menu-target.ts";
import { popUpMenu } from "./pop-up-menu.ts";

/** The menu that all windows share. Its accelerators work in each window that is attached. */
export type ApplicationMenu = {
  readonly set: (template: MenuTemplate) => void;
  readonly clear: () => void;
  /** For a window whose page has connected, until the connection ends. */
  readonly attach: (target: MenuTarget) => Release;
  readonly popUp: (target: MenuTarget, at?: Point) => Promise<void>;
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
]);

const commandsWithAccelerator = (template: MenuTemplate): readonly MenuCommand[] =>
  template
    .filter(isCommand)
    .filter(({ enabled = true }) => enabled)
    .flatMap((command) => [command, ...commandsWithAccelerator(command.submenu ?? [])])
    .filter(({ accelerator, role }) => accelerator && !rolesOfBrowser.has(role));

export const createApplicationMenu = (): ApplicationMenu => {
  const targets = new Set<MenuTarget>();
  let menu: MenuTemplate = [];
  let commands: readonly MenuCommand[] = [];

  const tell = ({ peer }: MenuTarget) =>
    peer.send(
      setAcceleratorsName,
      commands.map(({ accelerator }) => accelerator),
    );

  const set = (template: MenuTemplate) => {
    menu = template;
    commands = commandsWithAccelerator(template);
    targets.forEach(tell);
  };

  const follow = async (target: MenuTarget) => {
    for await (const pressed of target.peer.stream(pressedAcceleratorsName)) {
      if (!targets.has(target)) {
        return;
      }

      const command = commands.find(({ accelerator }) => accelerator === pressed);

      if (command) {
        // One command's failure is its own: it is told as any uncaught error, and the keys go on working.
        queueMicrotask(() => runCommand(command, target));
      }
    }
  };

  return {
    set,
    clear: () => set([]),
    attach: (window) => {
      const target = { ...window };
      targets.add(target);
      tell(target);
      void follow(target).catch(ignoreGonePage);

      return () => {
        targets.delete(target);
        target.peer.send(setAcceleratorsName, []);
      };
    },
    popUp: (target, at) => popUpMenu(target, menu, at),
  };
};
