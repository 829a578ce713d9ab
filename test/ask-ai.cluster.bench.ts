/*
 * Compares how long a click takes to put "ready" on screen when it starts the stub tool and when
 * it starts a plain shell. Both cases share one application window and one cluster, set up before
 * the comparison so that their cost stays out of the numbers. Each run opens a tab, times it and
 * closes it again.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Mutex } from "es-toolkit";
import type { Locator } from "playwright-core";
import { test } from "vitest";
import { startCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";
import { timeUntilPainted } from "./time-painting.ts";

test("an AI tool from the click on it: within 300 ms of a shell", {
  timeout: 300_000,
}, async ({ bench }) => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  await mkdir(join(home, "bin"));
  await writeFile(join(home, "bin", "claude"), "#!/bin/sh\necho ready\nread -r line\n", {
    mode: 0o755,
  });
  // The prompt becomes "ready ", so one pattern recognises the shell as well as the stub, which
  // echoes that word.
  await writeFile(join(home, ".profile"), `export PATH="${home}/bin:$PATH"; PS1="ready "\n`);
  const cluster = await startCluster();
  const { page, close } = await openApplication({
    home,
    kubeconfig: cluster.kubeconfigOfRoad,
    environment: { SHELL: "/bin/bash" },
  });
  await page.getByRole("treeitem", { name: "road", exact: true }).click();
  await page.getByRole("treeitem", { name: "Namespaces", exact: true }).click();
  await page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();

  // Both are begun beside each other.
  const mutex = new Mutex();
  const dock = page.getByLabel("Dock");
  const open = async (button: Locator, prepare?: () => Promise<void>) => {
    // Both cases look for the same rows and the same "Close" button, so a whole cycle must finish
    // before the other begins.
    await mutex.acquire();
    // Opening the menu happens before the clock starts.
    await prepare?.();
    const duration = await timeUntilPainted(page, () => button.click(), ".xterm-rows", /ready/);
    await dock.getByRole("button", { name: "Close" }).click();
    // A leftover screen would still show "ready" and end the next measurement early.
    await page.locator(".xterm-screen").waitFor({ state: "detached" });
    mutex.release();

    return duration;
  };

  await bench.compare(
    bench("an AI tool", () => open(page.getByRole("button", { name: "Claude Code" }))),
    bench("a shell", () =>
      open(page.getByRole("menuitem", { name: "Terminal session" }), () =>
        dock.getByRole("button", { name: "New tab" }).click(),
      ),
    ),
    { iterations: 8, time: 0, warmupIterations: 1, warmupTime: 0 },
  );

  await close();
  await cluster.stop();
  await rm(home, { recursive: true, force: true, maxRetries: 10 });
});
