import { Socket } from "node:net";
import type { InterfaceDefinition, MessageBus } from "dbus-native";
import type { TrayMenu } from "../../contracts.ts";
import { type Pixmap, readPixmap } from "./pixmaps.ts";
import { createServedMenu, type ServedMenu } from "./served-menu.ts";

export type TrayIconOptions = {
  /** Tells the icon from those of other applications: "ostrel". */
  readonly id: string;
  readonly title: string;
  /** PNG files with the same image in several sizes. */
  readonly images: readonly string[];
  readonly onClick: () => void;
  /** Told why there is no icon. Many desktops show none, and it may still come later. */
  readonly onMissing: (reason: Error) => void;
};

export type TrayIcon = {
  readonly setImages: (images: readonly string[]) => void;
  readonly setMenu: (menu: TrayMenu) => void;
  readonly remove: () => Promise<void>;
};

const busName = "org.freedesktop.DBus";
const watcher = "org.kde.StatusNotifierWatcher";
const itemPath = "/StatusNotifierItem";
const menuPath = "/StatusNotifierItem/Menu";

const describeItem = (
  { id, title, onClick }: TrayIconOptions,
  getPixmaps: () => readonly Pixmap[],
): InterfaceDefinition => {
  const text = (value: string) => ({ type: "s", access: "read", value }) as const;
  const click = {
    in: { x: "i", y: "i" },
    // Its failure is no answer to the panel, but told as any uncaught error.
    handler: () => queueMicrotask(onClick),
  };

  return {
    name: "org.kde.StatusNotifierItem",
    properties: {
      Category: text("ApplicationStatus"),
      Id: text(id),
      Title: text(title),
      Status: text("Active"),
      IconName: text(""),
      IconPixmap: { type: "a(iiay)", access: "read", get: getPixmaps },
      ToolTip: { type: "(sa(iiay)ss)", access: "read", value: ["", [], title, ""] },
      ItemIsMenu: { type: "b", access: "read", value: false },
      Menu: { type: "o", access: "read", value: menuPath },
    },
    // Panels that open the menu on a click of the main button take the middle one for this.
    methods: { Activate: click, SecondaryActivate: click },
    signals: { NewIcon: {} },
  };
};

/** Tells whoever keeps the list of icons for panels, also when that starts later or again. */
const registerWithPanels = async (
  bus: MessageBus,
  name: string,
  onMissing: TrayIconOptions["onMissing"],
) => {
  const register = () =>
    void bus
      .invoke({
        destination: watcher,
        path: "/StatusNotifierWatcher",
        interface: watcher,
        member: "RegisterStatusNotifierItem",
        signature: "s",
        body: [name],
      })
      .catch(onMissing);

  await bus.addMatch(
    `type='signal',sender='${busName}',member='NameOwnerChanged',arg0='${watcher}'`,
  );
  bus.signals.on(
    bus.mangle("/org/freedesktop/DBus", busName, "NameOwnerChanged"),
    ([, , owner]: readonly string[]) => {
      if (owner) {
        register();
      }
    },
  );
  register();
};

const offer = async (
  options: TrayIconOptions,
  menu: ServedMenu,
  busAddress: string | undefined,
) => {
  if (process.platform !== "linux" || !busAddress) {
    throw new Error("There is no session bus to offer it on");
  }

  let pixmaps = await Promise.all(options.images.map(readPixmap));
  const { createClient, defineInterface } = await import("dbus-native");
  const bus = createClient({ busAddress });
  const { connection } = bus;
  // What waits for an answer fails with it.
  connection.on("error", () => {});

  if (connection.stream instanceof Socket) {
    // An icon is no reason for the process to go on.
    connection.stream.unref();
  }

  const servedMenu = defineInterface(menu.definition);
  await bus.export(menuPath, servedMenu);
  const item = defineInterface(describeItem(options, () => pixmaps));
  await bus.export(itemPath, item);
  const stopTelling = menu.on("changed", (revision) =>
    servedMenu.emit.LayoutUpdated?.(revision, 0),
  );
  connection.on("close", stopTelling);

  const name = `org.kde.StatusNotifierItem-${process.pid}-1`;
  await bus.requestName(name, 0);
  await registerWithPanels(bus, name, options.onMissing);

  return {
    bus,
    setImages: async (images: readonly string[]) => {
      pixmaps = await Promise.all(images.map(readPixmap));
      item.emit.NewIcon?.();
    },
  };
};

/**
 * Shows an icon with a menu in the system's tray, wherever and as soon as somebody shows such icons.
 * Only Linux has them here.
 */
export const showTrayIcon = (options: TrayIconOptions, environment = process.env): TrayIcon => {
  const menu = createServedMenu();
  const offered = offer(options, menu, environment.DBUS_SESSION_BUS_ADDRESS);
  offered.catch(options.onMissing);

  return {
    setImages: (images) =>
      void offered.then(
        ({ setImages }) => setImages(images),
        () => {},
      ),
    setMenu: menu.set,
    remove: () =>
      offered.then(
        ({ bus }) => bus.close(),
        () => {},
      ),
  };
};
