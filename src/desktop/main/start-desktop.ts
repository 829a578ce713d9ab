import { connectionPath, synchronousRequestPath } from "../connection/addresses.ts";
import { createServices, type Services } from "../connection/services.ts";
import { findBrowser } from "./browser/find-browser.ts";
import { startBrowser } from "./browser/start-browser.ts";
import { createAsk } from "./dialogs/ask.ts";
import { serveFolders } from "./dialogs/serve-folders.ts";
import { type ApplicationMenu, createApplicationMenu } from "./menus/application-menu.ts";
import { createAdmission } from "./pages/admission.ts";
import { createServerKey } from "./pages/certificate.ts";
import { createPageConnections } from "./pages/page-connections.ts";
import { createSessionCookie, hostName, startPageServer } from "./pages/page-server.ts";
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
  const { publicKeyHash, makeCertificate } = createServerKey(hostName);

  const services = createServices<DesktopWindow>();
  const connections = createPageConnections(services);
  const cookie = createSessionCookie();

  const [browser, { origin, close }] = await Promise.all([
    startBrowser({
      browser: findBrowser(),
      userDataFolder,
      windowClass: name,
      publicKeyHash,
      switches: browserSwitches,
    }),
    makeCertificate().then((certificate) =>
      startPageServer({
        certificate,
        cookie,
        pagesFolder,
        requests: { [synchronousRequestPath]: connections.answerSynchronously },
        upgrades: { [connectionPath]: connections.connect },
      }),
    ),
  ]);

  const windows = await createWindows({
    browser,
    connections,
    services,
    origin,
    admission: createAdmission(browser.devTools, origin, cookie),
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
    ended: browser.ended.then(close),
    quit: browser.end,
  };
};
