import { cp, mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("takes the keyboard to the cluster that the user has found, also where two have one name", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await mkdir(join(home, ".kube"));

  for (const file of ["config", "other"]) {
    await cp(cluster.kubeconfigOfRoad, join(home, ".kube", file));
  }

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  const getFocused = () => page.evaluate(() => document.activeElement?.getAttribute("aria-label"));
  const tabs = page.getByRole("tablist").first().getByRole("tab");

  await page.getByRole("treeitem", { name: "road (config)", exact: true }).click();
  await page.keyboard.press("Control+k");
  await page.keyboard.type("other");
  await page.keyboard.press("Enter");
  await expect.poll(getFocused).toBe("road (other)");

  // What the user does in a dialog, no tab behind it notices.
  const workloads = page.getByRole("treeitem", { name: "Overview", exact: true });
  await workloads.first().click();
  await expect.poll(() => tabs.count()).toBeGreaterThan(0);
  const count = await tabs.count();
  await page.keyboard.press("Control+k");
  await page.keyboard.press("Control+w");
  await page.keyboard.press("F6");
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(await tabs.count()).toBe(count);
});
