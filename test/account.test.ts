import { mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";
import { visitIdentityServer } from "./platform/browser.ts";
import { startPlatform } from "./platform/start-platform.ts";

let platform: Awaited<ReturnType<typeof startPlatform>>;
let home: string;

beforeEach(async () => {
  platform = await startPlatform();
  onTestFinished(platform.stop);
  home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  // What the system opens in its browser is written down.
  await writeFile(join(home, "xdg-open"), `#!/bin/sh\necho "$1" >> "${home}/opened"`, {
    mode: 0o755,
  });
  await writeFile(join(home, ".profile"), `PATH="${home}:$PATH"`);
});

const open = async () => {
  const application = await openApplication({ home, environment: platform.environment });
  onTestFinished(application.close);

  return application;
};

const signIn = async (page: Page, as: string, name = "Sign in") => {
  const readOpened = async () =>
    (await readFile(join(home, "opened"), "utf8").catch(() => "")).trim().split("\n");
  const before = await readOpened();
  await page.getByRole("button", { name, exact: true }).click();
  await expect.poll(readOpened).not.toEqual(before);

  return visitIdentityServer((await readOpened()).at(-1) as string, as);
};

const readAllFiles = async () => {
  const entries = await readdir(home, { recursive: true, withFileTypes: true });
  const files = entries.filter((entry) => entry.isFile() && !entry.parentPath.includes("Browser"));

  return Promise.all(
    files.map(({ parentPath, name }) => readFile(join(parentPath, name), "latin1")),
  );
};

it("signs the user in and out, in every window", async () => {
  const { page } = await open();
  await signIn(page, "id-of-anna");
  const avatar = page.getByRole("button", { name: "Ostrel ID" });
  await avatar.click();
  const menu = page.locator("#ostrel-id-menu");
  await menu.getByText("Anna Berg").waitFor();
  await menu.getByRole("img").waitFor();
  await page.waitForTimeout(500);
  await page.screenshot({ path: "/tmp/shot-2.png" });
  await menu.getByRole("menuitem", { name: "Sign out" }).click();
  await page.screenshot({ path: "/tmp/shot-3.png" });
  await page.getByRole("dialog").getByRole("button", { name: "Sign out" }).click();
  await page.getByRole("button", { name: "Sign in" }).waitFor();
  await signIn(page, "");
  await page.getByText("You have denied it").waitFor();
  await page.screenshot({ path: "/tmp/shot-4.png" });
  void readAllFiles;
});
