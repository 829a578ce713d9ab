/*
 * Shows a tray icon over a D-Bus session and looks at it from outside. startPanel takes the
 * watcher's name and records what reaches it, while gdbus calls the icon from a process of its
 * own. The long test depends on its order: no panel, a late panel, a menu read, changed and
 * clicked, then removal. The short ones have no usable bus and expect only the report of that.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createClient, defineInterface } from "dbus-native";
import { PNG } from "pngjs";
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import type { TrayMenu } from "../../contracts.ts";
import { hasProgram, startSession } from "../system/desktop-session.fixture.ts";
import { runProgram } from "../system/run-program.ts";
import { showTrayIcon } from "./tray-icon.ts";

/** Hears of icons and of changed menus, as a desktop's panel does. */
const startPanel = async (busAddress: string) => {
  const bus = createClient({ busAddress });
  const icons: string[] = [];
  const changes: unknown[] = [];

  await bus.export(
    "/StatusNotifierWatcher",
    defineInterface({
      name: "org.kde.StatusNotifierWatcher",
      methods: {
        RegisterStatusNotifierItem: {
          in: { service: "s" },
          handler: ({ service }) => void icons.push(service),
        },
      },
    }),
  );
  // Broadcast signals reach a connection only once a match rule asks for them.
  await bus.addMatch("type='signal',member='LayoutUpdated'");
  bus.signals.on(
    bus.mangle("/StatusNotifierItem/Menu", "com.canonical.dbusmenu", "LayoutUpdated"),
    ([revision]) => changes.push(revision),
  );
  // The name comes last: its new owner makes a waiting icon register, and the object that takes
  // that call must be exported by then.
  await bus.requestName("org.kde.StatusNotifierWatcher", 0);

  return { bus, icons, changes };
};

describe("an icon in the tray", () => {
  const onClick = vi.fn();
  const onMissing = vi.fn();
  const open = vi.fn();
  let folder: string;
  let image: string;

  const show = (environment: NodeJS.ProcessEnv) =>
    showTrayIcon(
      { id: "ostrel", title: "Ostrel", images: [image], onClick, onMissing },
      environment,
    );

  const getMenu = (label: string): TrayMenu => [
    { id: "open", type: "normal", label, enabled: true, click: open },
    { id: "line", type: "separator" },
    {
      id: "more",
      type: "submenu",
      label: "More",
      enabled: true,
      submenu: [{ id: "inner", type: "normal", label: "Inner", enabled: false }],
    },
  ];

  beforeEach(() => {
    vi.clearAllMocks();
    folder = mkdtempSync(join(tmpdir(), "tray-"));
    image = join(folder, "icon.png");
    const png = new PNG({ width: 2, height: 1 });
    // Two pixels of red, green, blue and alpha. All bytes differ, so a wrong order shows.
    png.data.set([1, 2, 3, 4, 5, 6, 7, 8]);
    writeFileSync(image, PNG.sync.write(png));
  });

  afterEach(() => {
    rmSync(folder, { recursive: true });
  });

  it.skipIf(!hasProgram("gdbus"))(
    "comes to a panel that starts late, with a menu that acts and changes",
    async () => {
      const { environment, stop } = await startSession();
      onTestFinished(stop);
      const icon = show(environment);
      icon.setMenu(getMenu("Open"));
      // The first registration fails, as nobody owns the watcher's name yet. Waiting for that
      // makes sure the panel comes late.
      await vi.waitFor(() => expect(onMissing).toHaveBeenCalledOnce(), 10_000);

      const panel = await startPanel(environment.DBUS_SESSION_BUS_ADDRESS);
      onTestFinished(() => panel.bus.close());
      await vi.waitFor(() => expect(panel.icons).toHaveLength(1), 10_000);
      const [name = ""] = panel.icons;

      // The two dashes end gdbus's options, or the -1 of GetLayout would be taken for one.
      const ask = (path: string, method: string, ...parameters: readonly string[]) =>
        runProgram(
          "gdbus",
          [
            ...["call", "--session", "--dest", name, "--object-path", path],
            ...["--method", method, "--", ...parameters],
          ],
          { environment },
        );
      const item = "/StatusNotifierItem";
      const menu = "/StatusNotifierItem/Menu";
      const readMenu = () => ask(menu, "com.canonical.dbusmenu.GetLayout", "0", "-1", "@as []");

      // Alpha goes first on the bus: 1, 2, 3, 4 in the image arrives as 4, 1, 2, 3.
      expect(
        await ask(
          item,
          "org.freedesktop.DBus.Properties.Get",
          "org.kde.StatusNotifierItem",
          "IconPixmap",
        ),
      ).toBe("(<[(2, 1, [byte 0x04, 0x01, 0x02, 0x03, 0x08, 0x05, 0x06, 0x07])]>,)\n");
      expect(await readMenu()).toBe(
        "(uint32 2, (0, {'children-display': <'submenu'>}, [" +
          "<(1, {'label': <'Open'>, 'enabled': <true>}, @av [])>, " +
          "<(2, {'type': <'separator'>}, @av [])>, " +
          "<(3, {'label': <'More'>, 'enabled': <true>, 'children-display': <'submenu'>}, [" +
          "<(4, {'label': <'Inner'>, 'enabled': <false>}, @av [])>])>]))\n",
      );

      // A separator now stands first, yet the item "open" keeps its number 1, so a click from a
      // panel that holds the older layout still finds it.
      icon.setMenu([{ id: "first", type: "separator" }, ...getMenu("Open the_window")]);
      await vi.waitFor(() => expect(panel.changes).toEqual([3]));
      // A single underscore marks an access key in this protocol, so one in a label is doubled.
      expect(await readMenu()).toContain("<(1, {'label': <'Open the__window'>");

      await ask(menu, "com.canonical.dbusmenu.Event", "1", "clicked", "<''>", "0");
      expect(open).toHaveBeenCalledOnce();
      // onClick waits in a microtask, which has run before gdbus, another process, has its answer
      // and ends.
      await ask(item, "org.kde.StatusNotifierItem.Activate", "0", "0");
      expect(onClick).toHaveBeenCalledOnce();

      await icon.remove();
      expect(await panel.bus.nameHasOwner(name)).toBe(false);
    },
  );

  it.each([{}, { DBUS_SESSION_BUS_ADDRESS: "unix:path=/no/bus" }])(
    "is missing without a session bus: %j",
    async (environment) => {
      const icon = show(environment);
      icon.setMenu(getMenu("Open"));
      // showTrayIcon hands the failure to onMissing before remove begins to wait for it, so
      // onMissing has been called once this settles.
      await icon.remove();

      expect(onMissing).toHaveBeenCalledOnce();
    },
  );
});
