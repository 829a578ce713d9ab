/*
 * Drives the application through two windows and a restart, to check that preferences set in one
 * window reach the other, are stored, and are loaded again. Both runs get the same temporary home,
 * which is what links them. The first run is closed before the stored file is read and the second
 * begins. What a window looks like is judged by the computed custom properties of its root
 * element.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";

const getStyle = (page: Page, name: string) =>
  page.evaluate(
    (property) => getComputedStyle(document.documentElement).getPropertyValue(property),
    name,
  );

const choose = async (page: Page, setting: string, option: string) => {
  await page.getByLabel(setting, { exact: true }).click();
  await page.getByRole("option", { name: option, exact: true }).click();
};

it("changes every window with the preferences, which hold after a restart", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  // Hooks of a finished test run in reverse order, so the folder goes after the second application
  // has closed.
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
  const { page } = first;
  // Read before the theme changes, to have something to compare the other window with.
  const background = await getStyle(page, "--backgroundPrimary");
  await page.getByRole("treeitem", { name: "shop" }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Cluster Settings" }).click();
  await page.getByRole("tab", { name: "Settings of shop" }).click({ button: "right" });
  // The wait starts before the click, or a window that opens quickly would be missed.
  const [other] = await Promise.all([
    page.context().waitForEvent("page"),
    page.getByRole("menuitem", { name: "Open in new window" }).click(),
  ]);

  await other.getByRole("button", { name: "Move back to the main window" }).waitFor();
  await other.keyboard.press("Control+,");
  await choose(page, "Theme", "Light");
  await page.getByRole("button", { name: "Terminal", exact: true }).click();
  await choose(page, "Font family", "Fira Code");
  await page.getByLabel("Font size").fill("17");
  // The line break separates arguments: these two lines become the two entries of `shellArgs`
  // below.
  await page.getByLabel("Terminal Shell Arguments").fill("-l\n--norc");
  // Without leaving the field first.
  await page.keyboard.press("Control+,");
  await page.getByRole("button", { name: "App", exact: true }).click();

  // The change arrives in the other window some time later, hence the polling. The theme was
  // chosen before the font, so it is then checked just once.
  await expect.poll(() => getStyle(other, "--font-terminal")).toContain("Fira Code");
  expect(await getStyle(other, "--backgroundPrimary")).not.toBe(background);
  await first.close();
  const file = join(home, "user-data", "ostrel-user-store.json");
  expect(JSON.parse(await readFile(file, "utf8")).preferences).toEqual({
    colorTheme: { matchSystemTheme: false, ostrelThemeId: "ostrel-light" },
    shellArgs: ["-l", "--norc"],
    terminalConfig: { fontSize: 17, fontFamily: "Fira Code" },
    updateChannel: "latest",
  });

  const second = await openApplication({ home, kubeconfig });
  onTestFinished(second.close);
  // Nothing opens the preferences in this run, so the tab itself has to be restored too.
  await second.page.getByRole("tab", { name: "Preferences" }).click();
  await second.page.getByRole("button", { name: "Terminal", exact: true }).click();
  expect(await second.page.getByLabel("Font size").inputValue()).toBe("17");
});
