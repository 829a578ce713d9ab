import { createServices, type Services } from "../connection/services.ts";
import { findBrowser } from "./browser/find-browser.ts";
import { startBrowser } from "./browser/start-browser.ts";
import { createAsk } from "./dialogs/ask.ts";
import { serveFolders } from "./dialogs/serve-folders.ts";
import { type ApplicationMenu, createApplicationMenu } from "./menus/application-menu.ts";
import { createAdmission } from "./pages/admission.ts";
import { createServerKey } from "./pages/server-key.ts";
import type { DesktopWindow } from "./windows/desktop-window.ts";
import { type Surroundings, watchSurroundings } from "./windows/surroundings.ts";
import { createWindows, type Windows } from "./windows/windows.ts";

export type Desktop = {
  readonly windows: Windows;
  /** What main does for its windows' pages. */
  readonly services: Services<DesktopWindow>;
  readonly surroundings: Surroundings;
  readonly menu: ApplicationMenu<DesktopWindow>;
  readonly ask: ReturnType<typeof createAsk>;
  /** Settles when every window and process has ended. */
  readonly ended: Promise<void>;
  readonly quit: () => Promise<void>;
};

/** Starts what the application draws its windows with. */
export const startDesktop = async (options: {
  /** Names the windows to the window manager. */
  readonly name: string;
  readonly userDataFolder: string;
  readonly pagesFolder: string;
  readonly browserSwitches: readonly string[];
  /** Where web addresses go that a page would open. */
  readonly onLink: (address: string) => void;
}): Promise<Desktop> => {
  const { name, userDataFolder, pagesFolder, browserSwitches, onLink } = options;
  const services = createServices<DesktopWindow>();
  const serverKey = createServerKey();

  const [browser, pages] = await Promise.all([
    startBrowser({
      browser: findBrowser(),
      userDataFolder,
      windowClass: name,
      publicKeyHash: serverKey.publicKeyHash,
      switches: browserSwitches,
    }),
    // The browser takes longest to start, so the rest is not even loaded before.
    import("./pages/serve-pages.ts").then(({ servePages }) =>
      servePages({ serverKey, folder: pagesFolder, services }),
    ),
  ]);

  const windows = await createWindows({
    browser,
    services,
    connections: pages.connections,
    origin: pages.origin,
    admission: createAdmission(browser.devTools, pages),
    onLink,
    quit: () => void browser.end(),
  });

  const menu = createApplicationMenu(services, windows.all);
  windows.on("opened", (window) => {
    window.on("pageConnected", () => menu.tell(window));
  });
  serveFolders(services);

  return {
    windows,
    services,
    surroundings: watchSurroundings(services),
    menu,
    ask: createAsk(windows),
    ended: browser.ended.finally(pages.close),
    quit: browser.end,
  };
};
