import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { beginDesktop } from "#desktop/main/begin-desktop.ts";
import { type Desktop, startDesktop } from "#desktop/main/start-desktop.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { buildTestPages } from "./build-test-pages.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay, type TestDisplay } from "./display.ts";

export type TestDesktop = Desktop & {
  readonly display: TestDisplay;
  /** The links that pages tried to open. */
  readonly links: readonly string[];
  /** The first window's page, for acting as its user would. */
  readonly firstPage: () => Promise<Page>;
  /** Opens and shows a window whose page has connected. */
  readonly openPage: (address?: string) => Promise<DesktopWindow>;
  readonly stop: () => Promise<void>;
};

/** Runs a function's body in a page; `main` is there its connection to the main process. */
export const runInPage = (window: DesktopWindow, body: string) => window.page.request("run", body);

/** The desktop shell with real windows on a display of its own, showing a page made for tests. */
export const startTestDesktop = async (): Promise<TestDesktop> => {
  const display = await startDisplay();
  Object.assign(process.env, display.environment);

  const folder = await mkdtemp(join(tmpdir(), "ostrel-test-"));
  const pagesFolder = join(folder, "pages");
  await buildTestPages(pagesFolder);

  const links: string[] = [];
  const userDataFolder = join(folder, "user-data");
  const desktop = await startDesktop({
    beginning: beginDesktop({
      name: "ostrel-test",
      userDataFolder,
      browserSwitches: ["--remote-debugging-port=0"],
    }),
    pagesFolder,
    onLink: (address) => links.push(address),
    letPagesFinish: async (pages) => {
      await Promise.allSettled(pages.map((page) => page.request("finish")));
    },
  });

  return {
    ...desktop,
    display,
    links,
    firstPage: () => connectAsUser(userDataFolder),
    openPage: async (address = "/") => {
      const window = await desktop.windows.open({
        address,
        bounds: { x: 100, y: 100, width: 800, height: 600 },
      });
      await new Promise((resolve) => window.on("pageConnected", resolve));
      await window.show();

      return window;
    },
    stop: async () => {
      await desktop.quit();
      await display.stop();
      await rm(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
};
