import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, onTestFinished } from "vitest";
import { visitIdentityServer } from "./browser.ts";

/** A home in which what the system opens in its browser is only written down, so that the test can sign in there. */
export const createHomeWithoutBrowser = async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await writeFile(join(home, "xdg-open"), `#!/bin/sh\necho "$1" >> "${home}/opened"`, {
    mode: 0o755,
  });
  await writeFile(join(home, ".profile"), `PATH="${home}:$PATH"`);

  const readOpened = async () =>
    (await readFile(join(home, "opened"), "utf8").catch(() => "")).trim().split("\n");

  return {
    home,
    /** As the person with this id. An empty one denies. */
    signIn: async (page: Page, as: string, name = "Sign in") => {
      const before = await readOpened();
      await page.getByRole("button", { name, exact: true }).click();
      await expect.poll(readOpened).not.toEqual(before);

      return visitIdentityServer((await readOpened()).at(-1) as string, as);
    },
  };
};
