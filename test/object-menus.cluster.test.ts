/*
 * Goes through the menus of rows in several lists and checks in the cluster, or in what the page
 * shows, that each chosen action took effect. All objects that get a row here share one name, so a
 * single row locator serves whichever list is open. The steps build on each other: a cancelled
 * deletion leaves the deployment for scaling, and the config map is edited before it is removed.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("does in the cluster what the menus of rows say", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  // No cron job can have a longer one.
  const name = `menus-${cluster.namespace}`.padEnd(52, "s");
  const metadata = { name };
  const containers = [{ name: "main", image: "busybox" }];
  const core = `/api/v1/namespaces/${cluster.namespace}`;
  const deployment = `/apis/apps/v1/namespaces/${cluster.namespace}/deployments/${name}`;
  const batch = `/apis/batch/v1/namespaces/${cluster.namespace}`;
  // Ingress classes belong to no namespace, so this path has none.
  const ingressClass = `/apis/networking.k8s.io/v1/ingressclasses/${name}`;

  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata,
    spec: {
      replicas: 1,
      selector: { matchLabels: { app: name } },
      template: { metadata: { labels: { app: name } }, spec: { containers } },
    },
  });
  // The schedule is due only at midnight on the first of January, so the jobs counted below come
  // from the menu.
  await cluster.create({
    apiVersion: "batch/v1",
    kind: "CronJob",
    metadata,
    spec: {
      schedule: "0 0 1 1 *",
      jobTemplate: { spec: { template: { spec: { containers, restartPolicy: "Never" } } } },
    },
  });
  await cluster.create({ apiVersion: "v1", kind: "Pod", metadata, spec: { containers } });
  await cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata,
    data: { text: "unedited" },
  });
  await cluster.create({
    apiVersion: "networking.k8s.io/v1",
    kind: "IngressClass",
    metadata,
    spec: { controller: "example.com/ingress" },
  });
  await cluster.create({ apiVersion: "v1", kind: "ServiceAccount", metadata });
  // The annotation ties the secret to the service account of that name. Data of secrets is in
  // base64, and the dialog further down has to show it decoded.
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: {
      name: "token",
      annotations: { "kubernetes.io/service-account.name": name },
    },
    data: { token: btoa("open-sesame") },
  });

  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  const openPage = (title: string) =>
    page.getByRole("treeitem", { name: title, exact: true }).click();
  const openList = async (title: string) => {
    await openPage(title);
    // A long list draws only the rows that are in view.
    await page.getByPlaceholder("Search to filter...").fill(name);
  };
  // Looked up anew at each use. The exact match leaves out the pods of the deployment, whose names
  // go on after this one.
  const row = page.getByRole("row").filter({ has: page.getByText(name, { exact: true }) });
  const choose = async (label: string) => {
    // As a right click would.
    await row.press("Shift+F10");
    await page.getByRole("menuitem", { name: label, exact: true }).click();
  };
  const confirm = (label: string) =>
    page.getByRole("dialog").getByRole("button", { name: label, exact: true }).click();
  const read = async (path: string) => (await cluster.request("GET", path)).body;
  // The cluster may lag behind the click, so this reads until the given part matches. For an
  // object that is gone, the body is a status with code 404, which can be matched in the same way.
  const expectObject = (path: string, object: object) =>
    vi.waitFor(async () => expect(await read(path)).toMatchObject(object), { timeout: 10_000 });

  await openPage("road");
  await openPage("Workloads");
  await openList("Deployments");

  // Escape has to cancel the deletion and give the focus back to the row.
  await choose("Delete");
  await page.keyboard.press("Escape");
  await expect.poll(() => row.evaluate((element) => element === document.activeElement)).toBe(true);

  await choose("Scale");
  // One step up from 1 replica gives the 2 expected below; Enter on the slider confirms the
  // dialog.
  await page.getByRole("dialog").getByLabel("More").click();
  await page.getByRole("slider").press("Enter");
  await expectObject(deployment, { spec: { replicas: 2 } });

  await choose("Restart");
  await confirm("Restart");
  const annotations = { "kubectl.kubernetes.io/restartedAt": expect.any(String) };
  await expectObject(deployment, { spec: { template: { metadata: { annotations } } } });

  await openList("Cron Jobs");

  // The second job needs a name other than the first one's, or the count would stay at 1.
  for (const count of [1, 2]) {
    await choose("Trigger");
    await confirm("Trigger");
    await expect.poll(async () => (await read(`${batch}/jobs`)).items.length).toBe(count);
  }

  await choose("Trigger");
  await page.getByRole("dialog").getByRole("textbox").fill("by-hand");
  await confirm("Trigger");
  await expectObject(`${batch}/jobs/by-hand`, {
    metadata: { ownerReferences: [{ kind: "CronJob", name }] },
  });

  await choose("Suspend");
  await confirm("Suspend");
  await expectObject(`${batch}/cronjobs/${name}`, { spec: { suspend: true } });
  await choose("Resume");
  await confirm("Resume");
  await expectObject(`${batch}/cronjobs/${name}`, { spec: { suspend: false } });

  await openList("Pods");
  // No controller owns this pod, so nothing puts another in its place and the path stays at 404.
  await choose("Evict");
  await confirm("Evict Pod");
  await row.waitFor({ state: "detached" });
  await expectObject(`${core}/pods/${name}`, { code: 404 });

  await openPage("Access Control");
  await openList("Service Accounts");
  await choose("View KubeConfig");
  await page.getByRole("dialog").getByText("open-sesame").waitFor();
  await page.keyboard.press("Escape");

  await openPage("Network");
  await openList("Ingress Classes");
  const isDefault = "ingressclass.kubernetes.io/is-default-class";
  await choose("Set as default");
  await confirm("Set as default");
  await expectObject(ingressClass, { metadata: { annotations: { [isDefault]: "true" } } });
  await choose("Unset as default");
  await confirm("Unset as default");
  // Passes whether the annotation is gone, alone or with all others, or has another value.
  await vi.waitFor(async () =>
    expect((await read(ingressClass)).metadata.annotations?.[isDefault]).not.toBe("true"),
  );

  await openPage("Config");
  await openList("Config Maps");
  await choose("Show Details");
  await page.getByTestId("details-panel").getByText(`ConfigMap: ${name}`).waitFor();
  await page.keyboard.press("Escape");

  await choose("Edit");
  // A double click selects the whole word, so typing replaces it.
  await page.getByLabel("Dock").getByText("unedited").dblclick();
  await page.keyboard.type("edited");
  await page.getByLabel("Dock").getByRole("button", { name: "Save", exact: true }).click();
  await expectObject(`${core}/configmaps/${name}`, { data: { text: "edited" } });

  await choose("Delete");
  // The menu says Delete, but the button in the dialog says Remove.
  await confirm("Remove");
  await row.waitFor({ state: "detached" });
  await expectObject(`${core}/configmaps/${name}`, { code: 404 });
});
