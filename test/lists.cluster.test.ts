/*
 * Drives the lists of a real cluster through the window: removing selected objects, going about by
 * the keyboard, and searching in several windows. Each test starts a cluster, creates its own
 * objects there and opens the application with a kubeconfig of that cluster. What the window shows
 * is the main evidence, and the removal is also checked by asking the cluster directly.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("removes from the cluster what is selected and shown in a list, and nothing else", async () => {
  const cluster = await startCluster();
  // Vitest runs these hooks in reverse order, so the application, registered later, closes before
  // its cluster stops.
  onTestFinished(cluster.stop);

  for (const name of ["kept-1", "kept-2", "old-1", "old-2", "old-3"]) {
    await cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name } });
  }

  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);
  await page.getByRole("treeitem", { name: "road", exact: true }).click();

  for (const name of ["Config", "Config Maps"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  const search = page.getByPlaceholder("Search to filter...");
  // Selecting happens under the wider search, so kept-1 and kept-2 are selected too. The narrower
  // search then hides them, and the button has to count 3: what is both selected and shown.
  await search.fill(cluster.namespace);
  await page.getByRole("row").getByText("old-3").waitFor();
  await page.getByRole("checkbox", { name: "Select all" }).click();
  await search.fill(`${cluster.namespace} old`);
  // Until the kept rows are gone the narrower search is not in effect, and the button could still
  // count them.
  await page.getByRole("row").getByText("kept-2").waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Remove selected items (3)" }).click();
  await page
    .getByRole("dialog")
    .getByText(`Namespace ${cluster.namespace} · Cluster road`)
    .waitFor();
  await page.getByRole("button", { name: "Remove", exact: true }).click();

  const getNames = async () => {
    const { body } = await cluster.request(
      "GET",
      `/api/v1/namespaces/${cluster.namespace}/configmaps`,
    );

    // Kubernetes itself puts kube-root-ca.crt into every namespace, so it says nothing about what
    // was removed.
    return body.items
      .map(({ metadata }: { metadata: { name: string } }) => metadata.name)
      .filter((name: string) => name !== "kube-root-ca.crt");
  };

  // Polled, because the click on Remove returns before the cluster has deleted anything.
  await expect.poll(getNames).toEqual(["kept-1", "kept-2"]);
  await page.getByRole("row").getByText("old-1").waitFor({ state: "detached" });
});

it("leads by the keyboard alone to a list, and to what can be done with an object", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name: "settings" } });
  await cluster.create({ apiVersion: "v1", kind: "Secret", metadata: { name: "token" } });
  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);
  await page.getByRole("treeitem", { name: "road", exact: true }).click();
  await page.getByRole("treeitem", { name: "Nodes", exact: true }).click();
  await page.getByRole("table").waitFor();

  // Opens the command palette, types, and presses Enter only when the wanted option is there; an
  // earlier Enter could meet a list that is not filtered yet. The keys can be changed for places
  // where a colon would be typed as text.
  const run = async (typed: string, found: string, keys = ":") => {
    await page.keyboard.press(keys);
    await page.getByRole("dialog", { name: "Command palette" }).waitFor();
    await page.keyboard.type(typed);
    await page.getByRole("option", { name: found }).first().waitFor();
    await page.keyboard.press("Enter");
  };

  await run("cm", "Config Maps");
  const row = page.getByRole("row", { name: `settings ${cluster.namespace}` });
  await row.waitFor();
  // The row alone does not show that the tree has followed, so this waits until Nodes is no longer
  // selected.
  await page.getByRole("treeitem", { name: "Nodes", exact: true, selected: false }).waitFor();
  await row.focus();
  await run("edit", "Edit settings");
  await page.getByRole("tab", { name: `ConfigMap: ${cluster.namespace}/settings` }).waitFor();

  // What is typed then belongs to the list, and not into the text of the object.
  await page.locator(".monaco-editor").last().click();
  // The focus is in the editor now, where a colon would go into the text, so the palette is opened
  // by its other shortcut.
  await run("secrets", "Secrets", "Control+Shift+p");
  await page.getByRole("row", { name: `token ${cluster.namespace}` }).waitFor();
  await page.keyboard.press("Control+f");
  await page.keyboard.type("token");
  await expect.poll(() => page.getByPlaceholder("Search to filter...").inputValue()).toBe("token");
});

it("searches in each window for something else, and shows all again once that is reset", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name: "settings" } });
  const idle = `${cluster.namespace}-idle`;
  await cluster.create({ apiVersion: "v1", kind: "Namespace", metadata: { name: idle } });
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const { page, close } = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });
  // Without an argument this is the search of the first window.
  const getSearch = (window = page) => window.getByPlaceholder("Search to filter...");
  await page.getByRole("treeitem", { name: "road", exact: true }).click();
  await page.getByRole("treeitem", { name: "Config", exact: true }).click();
  const configMaps = page.getByRole("treeitem", { name: "Config Maps", exact: true });

  await configMaps.dblclick();
  await getSearch().fill("settings");
  await configMaps.click({ button: "right" });
  // Listening starts before the click, since a window that opens quickly would otherwise be
  // missed.
  const opened = page.context().waitForEvent("page");
  await page.getByRole("menuitem", { name: "Open in new window" }).click();
  const other = await opened;
  await expect.poll(() => getSearch(other).inputValue()).toBe("settings");
  await getSearch(other).fill("nothing");
  await other.getByText("No items found.").waitFor();
  // The other window now searches for "nothing" and finds nothing, while this one still shows its
  // row: the search was copied on opening, and is not shared afterwards.
  await page.getByRole("row", { name: `settings ${cluster.namespace}` }).waitFor();
  await close();

  // The same home, but no kubeconfig this time: the list and its search have to come back from
  // what the first run has stored.
  const again = await openApplication({ home });
  onTestFinished(again.close);
  await expect.poll(() => getSearch(again.page).inputValue()).toBe("settings");
  // The idle namespace has no "settings", so now both the namespace and the search narrow the
  // list. The row can only come back if the reset clears the namespace as well.
  await again.page.getByText("All namespaces").click();
  await again.page.getByRole("option", { name: idle }).click();
  await again.page.keyboard.press("Escape");
  await again.page.getByRole("button", { name: "Reset search" }).click();
  await again.page.getByRole("row", { name: `settings ${cluster.namespace}` }).waitFor();
});
