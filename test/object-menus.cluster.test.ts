import { expect, it, onTestFinished, vi } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("scales, triggers and suspends from the menus of rows", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const name = `menus-${cluster.namespace}`;
  const containers = [{ name: "main", image: "busybox" }];

  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name },
    spec: {
      replicas: 1,
      selector: { matchLabels: { app: name } },
      template: { metadata: { labels: { app: name } }, spec: { containers } },
    },
  });
  await cluster.create({
    apiVersion: "batch/v1",
    kind: "CronJob",
    metadata: { name },
    spec: {
      schedule: "0 0 1 1 *",
      jobTemplate: { spec: { template: { spec: { containers, restartPolicy: "Never" } } } },
    },
  });

  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  const openPage = (title: string) =>
    page.getByRole("treeitem", { name: title, exact: true }).click();
  const row = page.getByRole("row").filter({ hasText: name });
  const choose = async (label: string) => {
    // As a right click would.
    await row.press("Shift+F10");
    await page.getByRole("menuitem", { name: label, exact: true }).click();
  };
  const confirm = (label: string) =>
    page.getByRole("dialog").getByRole("button", { name: label, exact: true }).click();
  const read = async (path: string) => (await cluster.request("GET", path)).body;

  for (const title of ["road", "Workloads", "Deployments"]) {
    await openPage(title);
  }

  await choose("Delete");
  await page.keyboard.press("Escape");
  await expect.poll(() => row.evaluate((element) => element === document.activeElement)).toBe(true);

  await choose("Scale");
  await page.getByRole("dialog").getByLabel("More").click();
  await confirm("Scale");
  const deployment = `/apis/apps/v1/namespaces/${cluster.namespace}/deployments/${name}`;
  await vi.waitFor(async () => expect((await read(deployment)).spec.replicas).toBe(2));

  await openPage("Cron Jobs");
  await choose("Trigger");
  await page.getByRole("dialog").getByRole("textbox").fill("by-hand");
  await confirm("Trigger");
  const batch = `/apis/batch/v1/namespaces/${cluster.namespace}`;
  await vi.waitFor(async () =>
    expect((await read(`${batch}/jobs/by-hand`)).metadata.ownerReferences).toMatchObject([
      { kind: "CronJob", name },
    ]),
  );

  await choose("Suspend");
  await confirm("Suspend");
  await vi.waitFor(async () =>
    expect((await read(`${batch}/cronjobs/${name}`)).spec.suspend).toBe(true),
  );
  await choose("Resume");
  await confirm("Resume");
  await vi.waitFor(async () =>
    expect((await read(`${batch}/cronjobs/${name}`)).spec.suspend).toBe(false),
  );
});
