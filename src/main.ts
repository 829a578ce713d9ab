/*
 * Starts the desktop application and waits until it has ended. It first tries to be the only
 * instance for its data folder, and a further start returns right there, before anything is
 * opened. Then the desktop, a status that counts the seconds, and the window are set up in this
 * order.
 */
import { join } from "node:path";
import { computed, observable, reaction, runInAction } from "mobx";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { startDesktop } from "#desktop/main/start-desktop.ts";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import { openExternally } from "#desktop/main/system/open-externally.ts";
import { becomeSingleInstance } from "#desktop/main/system/single-instance.ts";

const startApplication = async () => {
  const commandLine = createCommandLine();
  const debuggingPort = commandLine.valueOf("remote-debugging-port");
  const userDataFolder =
    commandLine.valueOf("user-data-dir") || createNamedFolders("Ostrel").get("userData");

  // Another start can call this before there is a window. The callback below looks the variable up
  // when called, so it gets the real function once that is assigned.
  let bringToFront = () => {};
  const isFirstStart = await becomeSingleInstance(
    userDataFolder,
    { arguments: process.argv.slice(2), workingFolder: process.cwd() },
    () => bringToFront(),
  );

  if (!isFirstStart) {
    return;
  }

  const desktop = await startDesktop({
    name: "ostrel",
    userDataFolder,
    pagesFolder: join(import.meta.dirname, ".."),
    browserSwitches: debuggingPort ? [`--remote-debugging-port=${debuggingPort}`] : [],
    onLink: (address) => {
      openExternally(address).catch((error: Error) => console.error(error.message));
    },
  });

  const secondsUp = observable.box(0);
  const status = computed(() => `Up for ${secondsUp.get()} s`);
  // Without unref the timer alone would keep the process running.
  setInterval(() => runInAction(() => secondsUp.set(Math.floor(process.uptime()))), 1000).unref();

  const window = await desktop.windows.open({
    address: "/",
    bounds: { x: 80, y: 60, width: 1440, height: 900 },
    minimumSize: { width: 700, height: 500 },
  });
  // The reaction below doesn't run for the value it starts with, so a page that connects is sent
  // the current one here.
  window.on("pageConnected", (page) => page.send("status", status.get()));
  reaction(
    () => status.get(),
    (value) => window.page.send("status", value),
  );
  bringToFront = () => void window.runRole("front");
  desktop.windows.on("allClosed", () => void desktop.quit());

  // The user may close the window before that.
  await window.loaded.catch(unlessConnectionEnded);
  await window.show();
  await desktop.ended;
};

startApplication().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
