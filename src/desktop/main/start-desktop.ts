import { createServices, type Services } from "../connection/services.ts";
import type { DesktopBeginning } from "./begin-desktop.ts";
import { createAsk } from "./dialogs/ask.ts";
import { serveFolders } from "./dialogs/serve-folders.ts";
import { type ApplicationMenu, createApplicationMenu } from "./menus/application-menu.ts";
import { serveTextMenu } from "./menus/text-menu.ts";
import { createAdmission } from "./pages/admission.ts";
import type { PageServer } from "./pages/page-server.ts";
import { servePages } from "./pages/serve-pages.ts";
import type { DesktopWindow, LetPagesFinish, MayClose } from "./windows/desktop-window.ts";
import { type Surroundings, watchSurroundings } from "./windows/surroundings.ts";
import { createWindows, type Windows } from "./windows/windows.ts";

export type Desktop = {
  /** Where its pages come from, for example "https://ostrel.localhost:41234". */
  readonly origin: string;
  /** By which that server is known, as a PEM text. */
  readonly certificate: string;
  readonly serveFurther: PageServer["serveFurther"];
  readonly serveAlone: PageServer["serveAlone"];
  readonly windows: Windows;
  /** What main does for its windows' pages. */
  readonly services: Services<DesktopWindow>;
  readonly surroundings: Surroundings;
  readonly menu: ApplicationMenu<DesktopWindow>;
  readonly ask: ReturnType<typeof createAsk>;
  /** Settles when every window and process has ended. Rejects when nobody had asked for that. */
  readonly ended: Promise<void>;
  /** Lets all pages finish their work first. */
  readonly quit: () => Promise<void>;
  /** The same for the user, who may stay when he would lose something. Tells whether he quits. */
  readonly quitForUser: () => Promise<boolean>;
  /** Whether it has ended or is about to: what it is still asked for would be lost. */
  readonly isEnding: () => boolean;
};

/** Starts what the application draws its windows with. */
export const startDesktop = async (options: {
  readonly beginning: DesktopBeginning;
  readonly pagesFolder: string;
  /** What pages may load and run: anything unless given. */
  readonly contentSecurityPolicy?: string;
  /** Where web addresses go that a page would open. */
  readonly onLink: (address: string) => void;
  /** Waited for before windows close, unless the user closes them by their frame. */
  readonly letPagesFinish?: LetPagesFinish;
  /** Asked before the user closes windows or quits: he always may unless given. */
  readonly mayClose?: MayClose;
  /** The path of a page whose window is soon asked for: it loads meanwhile. */
  readonly firstPage?: string | undefined;
}): Promise<Desktop> => {
  const { beginning, pagesFolder, onLink, firstPage } = options;
  const { letPagesFinish = async () => {}, contentSecurityPolicy = "" } = options;
  const { mayClose = async () => true } = options;
  const services = createServices<DesktopWindow>();

  const [browser, pages] = await Promise.all([
    beginning.browser,
    servePages({
      serverKey: beginning.serverKey,
      port: beginning.port,
      folder: pagesFolder,
      contentSecurityPolicy,
      services,
    }),
  ]);

  let isEnding = false;

  const quit = async () => {
    isEnding = true;
    const answering = windows.all().filter((window) => window.isAnswering());
    await letPagesFinish(answering.map(({ page }) => page));
    await browser.end();
  };

  const quitForUser = async () => {
    const isAllowed = await mayClose(windows.all().filter((window) => window.isAnswering()));

    if (isAllowed) {
      await quit();
    }

    return isAllowed;
  };

  const windows = await createWindows({
    browser,
    services,
    connections: pages.connections,
    origin: pages.origin,
    admission: createAdmission(browser.devTools, pages),
    onLink,
    quit: () => void quitForUser(),
    isEnding: () => isEnding,
    letPagesFinish,
    mayClose,
    firstPage,
  });

  const menu = createApplicationMenu(services, windows.all);
  windows.on("opened", (window) => {
    window.on("pageConnected", () => menu.tell(window));
  });
  serveTextMenu(services);
  serveFolders(services);

  return {
    origin: pages.origin,
    certificate: pages.certificate,
    serveFurther: pages.serveFurther,
    serveAlone: pages.serveAlone,
    windows,
    services,
    surroundings: watchSurroundings(services),
    menu,
    ask: createAsk(windows),
    ended: browser.ended
      .then(() => {
        if (!isEnding) {
          throw new Error(`The browser ended by itself.\n${browser.lastWords()}`);
        }
      })
      .finally(() => {
        isEnding = true;
        // What the application ends before it closes may still need it.
        pages.unref();
      }),
    quit,
    quitForUser,
    isEnding: () => isEnding,
  };
};
