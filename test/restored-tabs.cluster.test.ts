/*
 * Checks what tabs of an earlier run do after a restart. Each test starts the application twice
 * with one home, and only the first time with a kubeconfig, so what the second run knows comes
 * from that home. Two of the tests take the cluster down between the runs and bring it back later,
 * to tell what is shown without a connection from what needs one.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("has no pod on a node for the shell of the last run until the user wants it again", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  // Registered first and therefore run last, after the application has closed and the cluster has
  // stopped.
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  // Nothing runs there, so the pod only waits.
  const name = `node-${cluster.namespace}`;
  // Nodes belong to no namespace, so the name carries that of the test to stay apart from others.
  await cluster.create({
    apiVersion: "v1",
    kind: "Node",
    metadata: { name },
    spec: { unschedulable: true },
  });

  // Asks the cluster itself, not the application, and counts only pods assigned to this node.
  // `%3D` is the equals sign of the selector.
  const countPods = async () => {
    const path = `/api/v1/namespaces/kube-system/pods?fieldSelector=spec.nodeName%3D${name}`;

    return (await cluster.request("GET", path)).body.items.length;
  };

  const before = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });

  for (const title of ["road", "Nodes"]) {
    await before.page.getByRole("treeitem", { name: title, exact: true }).click();
  }

  await before.page.getByRole("cell", { name, exact: true }).click({ button: "right" });
  await before.page.getByRole("menuitem", { name: "Shell" }).click();
  // The pod is created some time after the click, hence the polling.
  await expect.poll(countPods).toBe(1);
  await before.close();
  // Not polled: the pod has to be gone by the time closing is through.
  expect(await countPods()).toBe(0);

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("The shell has ended.").waitFor();
  // Counted once the tab has come back and said so, otherwise a zero could just mean that it was
  // too early.
  expect(await countPods()).toBe(0);
  await page.getByRole("button", { name: "Start again" }).click();
  await expect.poll(countPods).toBe(1);
});

it("says what keeps a tab of the last run from its cluster, and fills it once nothing does", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);

  const before = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });

  for (const name of ["road", "Namespaces"]) {
    await before.page.getByRole("treeitem", { name, exact: true }).click();
  }

  // Makes sure that the tab was filled in the first run before that run ends.
  await before.page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  await before.close();
  // Between the runs, so the second one never gets a connection at its start.
  cluster.goDown();

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("Ostrel could not connect to road.").waitFor();
  cluster.comeBack();
  // Nothing is clicked after the cluster is back: the tab has to fill by itself.
  await page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
});

it("shows what was typed into an editor in the main view, also before its cluster can be reached", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);

  const before = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });

  for (const name of ["road", "Namespaces"]) {
    await before.page.getByRole("treeitem", { name, exact: true }).click();
  }

  await before.page.getByRole("cell", { name: cluster.namespace, exact: true }).click();
  const details = before.page.getByTestId("details-panel");
  await details.getByRole("button", { name: "Edit" }).click();
  // `keyboard.type` writes to whatever has the focus, so the editor needs the click first.
  await before.page.locator(".EditorPanel .view-lines").click();
  await before.page.keyboard.type("# mine");
  const tab = before.page.getByRole("tab", { name: `Namespace: ${cluster.namespace}` });
  await tab.click({ button: "right" });
  await before.page.getByRole("menuitem", { name: "Move to the main view" }).click();
  // The text has to have arrived in the main view before the application closes.
  await before.page.getByText("# mine").waitFor();
  await before.close();
  cluster.goDown();

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("# mine").waitFor();
  // The text is there without its editor as long as the cluster is away. Below, the same text has
  // to turn up inside the editor.
  expect(await page.locator(".EditorPanel").count()).toBe(0);
  cluster.comeBack();
  await page.locator(".EditorPanel").getByText("# mine").waitFor();
});
