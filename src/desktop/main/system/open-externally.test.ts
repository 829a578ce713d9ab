import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { hasProgram, startSession } from "./desktop-session.fixture.ts";
import { openExternally, showInFileManager } from "./open-externally.ts";
import { handleUrlScheme } from "./url-scheme.ts";

describe.skipIf(!hasProgram("xdg-open"))("opening an address", () => {
  let home: string;
  let opener: string;
  let environment: NodeJS.ProcessEnv;

  beforeEach(() => {
    home = mkdtempSync(join(tmpdir(), "open-externally-"));
    opener = join(home, "opener");
    // The program "false" only fails, so no real browser opens when an address has no handler.
    environment = { PATH: process.env.PATH, HOME: home, BROWSER: "false" };
    // Like a browser, it stays open.
    writeFileSync(
      opener,
      `#!/bin/sh\necho "$$ $*" > ${home}/part && mv ${home}/part ${home}/opened && exec sleep 20`,
      { mode: 0o755 },
    );
  });

  afterEach(() => {
    rmSync(home, { recursive: true });
  });

  // The script writes its process ID before its arguments, and exec keeps that ID for the sleep,
  // so the kill ends the right process. process.kill throws if it is gone, which would show that
  // the call under test had waited for the opener to end.
  const endOpener = async () => {
    await vi.waitFor(() => expect(existsSync(join(home, "opened"))).toBe(true), 10_000);
    const [pid, ...parts] = readFileSync(join(home, "opened"), "utf8").trim().split(" ");
    process.kill(Number(pid));

    return parts;
  };

  it("hands it to the application that handles its scheme", async () => {
    const application = { id: "ostrel", name: "Ostrel", command: [opener, "--from-link"] };
    const desktop = { ...environment, DISPLAY: ":none" };

    expect(await handleUrlScheme("ostrel", application, desktop)).toBe(true);
    await openExternally("ostrel://open?a=1&b=$HOME", desktop);

    // $HOME arrives as written, so no shell has expanded it on the way.
    expect(await endOpener()).toEqual(["--from-link", "ostrel://open?a=1&b=$HOME"]);
  });

  it("rejects when nothing opens it", async () => {
    // Three different failures: the browser command fails, the text is no address and so can't
    // pass as an option, and an empty PATH leaves no program to start.
    await expect(openExternally("ostrel://open", environment)).rejects.toThrow("refused to open");
    await expect(openExternally("--help", environment)).rejects.toThrow("Invalid URL");
    await expect(openExternally("ostrel://open", { PATH: "" })).rejects.toThrow("ENOENT");
  });

  it("shows an item's folder where no file manager selects it", async () => {
    // The item itself is never created; only its folder is expected to open.
    await showInFileManager(join(home, "item"), { ...environment, BROWSER: opener });

    expect(await endOpener()).toEqual([`file://${home}`]);
  });
});

/**
 * Prints "ready" once it owns the bus name, then the arguments of each call. Without flush, Python
 * would hold back output that goes to a pipe.
 */
const fileManager = `
from gi.repository import Gio, GLib
name = "org.freedesktop.FileManager1"
description = f"""<node><interface name="{name}"><method name="ShowItems">
  <arg type="as" direction="in"/><arg type="s" direction="in"/></method></interface></node>"""

def show(connection, sender, path, interface, method, arguments, invocation):
    print(arguments.unpack(), flush=True)
    invocation.return_value(None)

def serve(connection, name):
    interface = Gio.DBusNodeInfo.new_for_xml(description).interfaces[0]
    connection.register_object("/org/freedesktop/FileManager1", interface, show)

Gio.bus_own_name(Gio.BusType.SESSION, name, 0, serve, lambda *_: print("ready", flush=True), None)
GLib.MainLoop().run()
`;

it.skipIf(!existsSync("/usr/lib/python3/dist-packages/gi") || !hasProgram("dbus-daemon"))(
  "selects an item in the file manager",
  async () => {
    const { environment, stop } = await startSession();
    const manager = spawn("/usr/bin/python3", ["-c", fileManager], { env: environment });

    try {
      // Waits for "ready", as a call made earlier would find no file manager on the bus.
      await once(manager.stdout, "data");
      // Listens before the call, so that the answer can't slip past.
      const asked = once(manager.stdout, "data");
      await showInFileManager("/tmp/one, two.txt", environment);
      // The path stays one item: its comma arrives as %2C and its space as %20.
      expect(String(await asked)).toBe("(['file:///tmp/one%2C%20two.txt'], '')\n");
    } finally {
      // The service ends before the bus it is connected to, even when the expectation fails.
      manager.kill();
      await stop();
    }
  },
);
