/*
 * Runs the application twice on one home folder to check that a tab moved into a separate window
 * is found there after a restart and can return. The first run opens the tab and moves it out; the
 * second closes the main window before asking for the tab back, so that a main window has to open
 * for it. Both runs get the same home and kubeconfig, as the second relies on what the first left.
 */
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";

/**
 * Windows are pages of one context, so with two open, the page that differs from the given one is
 * the tab's. With one open the result is undefined.
 */
const getWindowOfTab = (page: Page) =>
  page
    .context()
    .pages()
    .find((other) => other !== page);

it("moves a tab into a window of its own, where it still is after a restart, and back into the main window, which opens if need be", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const kubeconfig = join(home, "kubeconfig");
  await writeFile(
    kubeconfig,
    `
clusters: [{ name: shop, cluster: { server: "https://127.0.0.1:1" } }]
contexts: [{ name: shop, context: { cluster: shop, user: me } }]
users: [{ name: me, user: { token: secret } }]
`,
  );
  const first = await openApplication({ home, kubeconfig });
  await first.page.getByRole("treeitem", { name: "shop" }).click({ button: "right" });
  await first.page.getByRole("menuitem", { name: "Cluster Settings" }).click();
  const tab = first.page.getByRole("tab", { name: "Settings of shop" });
  await tab.click({ button: "right" });
  await first.page.getByRole("menuitem", { name: "Open in new window" }).click();
  await tab.waitFor({ state: "detached" });
  await first.close();

  const { page, close } = await openApplication({ home, kubeconfig });
  onTestFinished(close);
  await expect.poll(() => getWindowOfTab(page)?.title()).toContain("Settings of shop");
  expect(await page.getByRole("tab", { name: "Settings of shop" }).count()).toBe(0);

  const windowOfTab = getWindowOfTab(page);
  await page.close();
  // Waiting starts before the click, since the window could otherwise open unheard.
  const opened = page.context().waitForEvent("page");
  await windowOfTab?.getByRole("button", { name: "Move back to the main window" }).click();
  const mainWindow = await opened;
  await mainWindow.getByRole("tab", { name: "Settings of shop" }).waitFor();
  await expect.poll(() => getWindowOfTab(mainWindow)).toBeUndefined();
});
