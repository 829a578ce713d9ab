/*
 * Checks the details panel beside a list: how it opens and closes, where the focus goes, and what
 * saving sends to the cluster. Before each test a cluster with two config maps and an application
 * showing their list are set up anew and put into the shared variables, which the helpers read
 * when they are called. The tests act through the page and make changes from outside through the
 * cluster.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

let cluster: TestCluster;
let page: Page;

beforeEach(async () => {
  cluster = await startCluster();
  onTestFinished(cluster.stop);

  for (const name of ["one", "two"]) {
    await cluster.create({
      apiVersion: "v1",
      kind: "ConfigMap",
      metadata: { name: `${name}-${cluster.namespace}` },
      data: { greeting: `hello ${name}`, farewell: "bye" },
    });
  }

  const application = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(application.close);
  ({ page } = application);

  // Each click waits for its item, so the order runs from the cluster through its group to the
  // list.
  for (const name of ["road", "Config", "Config Maps"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }
});

const getRow = (name: string) =>
  page.getByRole("row").filter({ hasText: `${name}-${cluster.namespace}` });
// The details cover the rest of the row.
const clickRow = (name: string) => getRow(name).click({ position: { x: 80, y: 10 } });
const getDetails = () => page.getByTestId("details-panel");
/**
 * The namespace is part of the name as well as of the path, as in the objects created above.
 */
const getPath = (name: string) =>
  `/api/v1/namespaces/${cluster.namespace}/configmaps/${name}-${cluster.namespace}`;

it("shows the details of an object until its row is clicked again, and leads back to them", async () => {
  await clickRow("one");
  await getDetails().getByText("ConfigMap: one").waitFor();
  await clickRow("two");
  await getDetails().getByText("ConfigMap: two").waitFor();
  await clickRow("two");
  await getDetails().waitFor({ state: "detached" });
  expect(await getRow("two").evaluate((row) => row === row.ownerDocument.activeElement)).toBe(true);

  // Closing the panel counts as a step of its own: the first Back opens "two" again, the second
  // leads to "one".
  await page.getByRole("button", { name: "Back" }).click();
  await getDetails().getByText("ConfigMap: two").waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await getDetails().getByText("ConfigMap: one").waitFor();

  await cluster.request("DELETE", getPath("one"));
  await getDetails().getByText("no longer exists").waitFor();
});

it("leads from the details of an issue back to its row", async () => {
  const { namespace } = cluster;
  // The event names config map "one" as its object, so its row on the overview page contains the
  // text that getRow looks for.
  await cluster.create({
    apiVersion: "v1",
    kind: "Event",
    metadata: { name: `warning-${namespace}`, namespace },
    type: "Warning",
    message: "Greets nobody",
    lastTimestamp: new Date().toISOString(),
    involvedObject: { apiVersion: "v1", kind: "ConfigMap", name: `one-${namespace}`, namespace },
  });
  await page.getByRole("treeitem", { name: "Overview", exact: true }).click();

  await clickRow("one");
  await getDetails().getByText("ConfigMap: one").waitFor();
  // Moves the focus from the row into the panel, so that Escape has to bring it back.
  await getDetails().getByText("ConfigMap: one").click();
  await page.keyboard.press("Escape");
  await getDetails().waitFor({ state: "detached" });

  expect(await getRow("one").evaluate((row) => row === row.ownerDocument.activeElement)).toBe(true);
});

it("saves of a config map what the user has changed, and nothing else", async () => {
  const getEditor = (name: string) =>
    getDetails().locator(".MonacoEditor").filter({ hasText: name });
  const save = async () => {
    await getDetails().getByRole("button", { name: "Save" }).click();
    // Messages of earlier saves can still be there, and a locator that matches several elements
    // can't be waited for without choosing one.
    await page.getByText("successfully updated").last().waitFor();
  };

  for (const name of ["one", "two"]) {
    await clickRow(name);
    await getEditor(`hello ${name}`).click();
    await page.keyboard.press("Control+End");
    await page.keyboard.type("!");
    // Leaving the tab and coming back must not lose the unsaved "!".
    await page.getByRole("tab", { name: "Welcome" }).click();
    await page.getByRole("tab", { name: "Config Maps" }).click();
    // Changes the other key behind the back of the open editor. Waiting for "see you" before
    // saving makes sure that the new value has arrived while the greeting is still a draft.
    await cluster.request(
      "PATCH",
      getPath(name),
      { data: { farewell: "see you" } },
      "application/merge-patch+json",
    );
    await getEditor("see you").waitFor();
    await save();
  }

  // For "one" the cluster must end with "hello one!" from the editor and "see you" from the patch.
  // A save that sent the old farewell would bring back "bye".
  for (const name of ["one", "two"]) {
    // The message about the first one is still there when the second one is saved.
    await expect
      .poll(async () => (await cluster.request("GET", getPath(name))).body.data)
      .toEqual({ greeting: `hello ${name}!`, farewell: "see you" });
  }
});
