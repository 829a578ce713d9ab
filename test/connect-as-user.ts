import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { chromium, type Page } from "playwright-core";

/**
 * The page of the first window, for acting as its user would. The application has to be started
 * with `--remote-debugging-port=0`.
 */
export const connectAsUser = async (userDataFolder: string): Promise<Page> => {
  const portFile = join(userDataFolder, "Browser", "DevToolsActivePort");

  for (;;) {
    const [port] = (await readFile(portFile, "utf8").catch(() => "")).split("\n");
    // The file of an earlier run names a port where nobody answers any more.
    const browser = port
      ? await chromium.connectOverCDP(`http://127.0.0.1:${port}`).catch(() => undefined)
      : undefined;
    const context = browser?.contexts()[0];
    const page =
      context?.pages()[0] ??
      (await context?.waitForEvent("page", { timeout: 5_000 }).catch(() => undefined));

    if (page) {
      return page;
    }

    // Who connects while a page is down never sees it, also once it is loaded again.
    await browser?.close();
    await setTimeout(50);
  }
};
