import { join } from "node:path";
import { autorun, computed, observable, runInAction } from "mobx";
import { startDesktop } from "#desktop/main/start-desktop.ts";

const startApplication = async () => {
  const desktop = await startDesktop({
    name: "ostrel",
    userDataFolder: join(process.env.HOME ?? "", ".config", "Ostrel"),
    pagesFolder: join(import.meta.dirname, ".."),
    browserSwitches: process.argv.filter((argument) =>
      argument.startsWith("--remote-debugging-port="),
    ),
    onLink: console.log,
  });

  const secondsUp = observable.box(0);
  const status = computed(() => `Up for ${secondsUp.get()} s`);

  setInterval(() => runInAction(() => secondsUp.set(Math.floor(process.uptime()))), 1000).unref();
  desktop.services.onRequest("status", () => status.get());
  autorun(() => {
    const value = status.get();

    for (const window of desktop.windows.all()) {
      window.page.send("status", value);
    }
  });

  const window = await desktop.windows.open({
    bounds: { x: 80, y: 60, width: 1440, height: 900 },
    minimumSize: { width: 700, height: 500 },
  });
  desktop.windows.on("allClosed", () => void desktop.quit());
  await window.load("/");
  await window.show();

  await desktop.ended;
};

startApplication().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
