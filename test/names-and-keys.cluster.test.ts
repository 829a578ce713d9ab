/*
 * Drives the application against one cluster whose kubeconfig lies several times in a temporary
 * home. The first test follows the focus between two entries of one name, the second which cluster
 * the commands act on. Clean-up hooks run in reverse order of registration, so the application
 * closes before its home is removed, and the cluster stops last.
 */
import { cp, mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { parse, stringify } from "yaml";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("takes the keyboard to the cluster that the user has found, also where two have one name", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  // Closing the application leaves a home that was given to it, so the test removes it.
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
  // Counted once a tab is there, so that its opening isn't taken for an effect of the keys below.
  const count = await tabs.count();
  await page.keyboard.press("Control+k");
  await page.keyboard.press("Control+w");
  await page.keyboard.press("F6");
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(await tabs.count()).toBe(count);
});

it("opens lists of the cluster that was chosen last, whichever tab is in front, and gives them the keyboard", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await mkdir(join(home, ".kube"));
  const config = parse(await readFile(cluster.kubeconfigOfRoad, "utf8"));

  // Each file holds the same clusters and users but a single renamed context, so "staging",
  // "pre-prod" and "prod" all lead to one cluster and differ only in name.
  for (const name of ["staging", "pre-prod", "prod"]) {
    const [context] = config.contexts;
    const own = { ...config, contexts: [{ ...context, name }], "current-context": name };
    await writeFile(join(home, ".kube", name), stringify(own));
  }

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  const tab = (name: string) => page.getByRole("tab", { name });
  const choose = async (keys: string, typed: string, option: string) => {
    await page.keyboard.press(keys);
    // Keys typed before the dialog is there would go to whatever has the focus. Waiting at the end
    // for it to go keeps the next call from finding the old one.
    await page.getByRole("dialog").waitFor();
    await page.keyboard.type(typed);
    await page.getByRole("option", { name: option }).first().waitFor();
    await page.keyboard.press("Enter");
    await page.getByRole("dialog").waitFor({ state: "detached" });
  };

  await page.getByRole("treeitem", { name: "staging" }).waitFor();
  await choose("Control+k", "staging", "staging");
  await choose("Control+Shift+p", "namespaces", "Namespaces staging");
  // It stays, and the next page doesn't take its place.
  await tab("Namespaces · staging").dblclick();

  // "prod" is also part of "pre-prod". If Enter took that one, the next step would fail, as
  // "Namespaces pre-prod" doesn't contain "Namespaces prod".
  await choose("Control+k", "prod", "prod");
  await choose("Control+Shift+p", "namespaces", "Namespaces prod");
  await tab("Namespaces · prod").waitFor();
  await page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  // Nothing has clicked into the list, so the key reaches a row only if opening gave the list the
  // keyboard.
  await page.keyboard.press("ArrowDown");
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.getAttribute("role")))
    .toBe("row");

  // With Welcome in front the commands still offer prod; a click on the tab of staging makes them
  // offer staging.
  await tab("Welcome").click();
  await choose("Control+Shift+p", "secrets", "Secrets prod");
  await tab("Namespaces · staging").click();
  await choose("Control+Shift+p", "configmaps", "Config Maps staging");
  await tab("Config Maps · staging").waitFor();
});
