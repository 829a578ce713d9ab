/*
 * Tests the dashboards of Flux and Argo CD on a cluster to which the tests themselves write the
 * statuses that controllers would. Objects are created first and given a status through
 * writeStatus, then the window is opened and has to show them. Later writes go to the cluster
 * behind the window's back, so that it must learn of them by itself. Actions chosen in the window
 * are checked both by its messages and by reading the object again.
 */
import { expect, it, onTestFinished } from "vitest";
import { serveKinds } from "#test/cluster/serve-kinds.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

const mergePatch = "application/merge-patch+json";

/** Writes what the controller of an object would write. */
const writeStatus = async (cluster: TestCluster, path: string, status: object) => {
  // The status has a path of its own, as Kubernetes ignores it in ordinary writes to kinds that
  // serve it separately. A merge patch keeps fields it does not name, removes those set to null
  // and replaces lists as a whole. Checking the code makes a wrong path fail here and not as a
  // timeout in the window.
  const { code } = await cluster.request("PATCH", `${path}/status`, { status }, mergePatch);
  expect(code).toBe(200);
};

const toConditions = (status: string, reason: string, message: string) => ({
  conditions: [
    { type: "Ready", status, reason, message, lastTransitionTime: new Date().toISOString() },
  ],
});

it("tells within a second what holds Flux up, and keeps the height of that list", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  // Comes before any object, because the cluster accepts objects only of kinds that it serves.
  await serveKinds(cluster, ["kustomize.toolkit.fluxcd.io", "v1"], "Kustomization");
  const base = `/apis/kustomize.toolkit.fluxcd.io/v1/namespaces/${cluster.namespace}/kustomizations`;
  // One object for each case: fine is ready, frozen is suspended and also has an old failure that
  // must not be shown as its state, and apps waits for a/data, which is never created.
  const states = {
    fine: [{}, toConditions("True", "ReconciliationSucceeded", "Applied revision: main")],
    frozen: [{ suspend: true }, toConditions("False", "BuildFailed", "old trouble")],
    apps: [
      { dependsOn: [{ name: "data", namespace: "a" }] },
      toConditions("False", "DependencyNotReady", "dependency 'a/data' is not ready"),
    ],
  } as const;

  for (const [name, [spec, status]] of Object.entries(states)) {
    await cluster.create({
      apiVersion: "kustomize.toolkit.fluxcd.io/v1",
      kind: "Kustomization",
      metadata: { name },
      spec,
    });
    await writeStatus(cluster, `${base}/${name}`, status);
  }

  // The Warning is about frozen and the Normal event about apps, so filtering for warnings and for
  // "apps" together must later leave nothing.
  for (const [type, name] of [
    ["Normal", "apps"],
    ["Warning", "frozen"],
  ] as const) {
    await cluster.create({
      apiVersion: "v1",
      kind: "Event",
      metadata: { name: type.toLowerCase() },
      involvedObject: {
        apiVersion: "kustomize.toolkit.fluxcd.io/v1",
        kind: "Kustomization",
        name,
        namespace: cluster.namespace,
      },
      type,
      reason: `${type}Reason`,
      lastTimestamp: new Date().toISOString(),
    });
  }

  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  for (const name of ["road", "Flux", "Dashboard"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  // Narrows all rows by one text after the other, so a row has to hold every text given, in
  // whatever order.
  const getRow = (...texts: readonly string[]) =>
    texts.reduce((row, hasText) => row.filter({ hasText }), page.getByRole("row"));
  await getRow("apps", "Waiting", "dependency 'a/data' is not ready").waitFor();
  await getRow("frozen", "Suspended").waitFor();
  // Of the three only fine is ready; once its status turns to False, the count has to fall to 0/3.
  await page.getByText("1/3", { exact: true }).waitFor();

  await writeStatus(
    cluster,
    `${base}/fine`,
    toConditions("False", "BuildFailed", "path not found: ./typo"),
  );
  // The second runs from the answer to the write, so a window that asked again only every few
  // seconds would fail.
  await getRow("fine", "Failing", "path not found: ./typo").waitFor({ timeout: 1_000 });
  await page.getByText("0/3", { exact: true }).waitFor();

  await page.getByRole("button", { name: "Suspended", exact: true }).click();
  // The two are fine, which fails, and apps, which waits; frozen is not among them.
  await page.getByText("Needs attention (2)").waitFor();

  const warnings = page.getByRole("button", { name: /^Warnings/ });
  await warnings.click();
  await page.getByPlaceholder("Filter by kind").fill("apps");
  await page.getByText("No events match the current filters.").waitFor();
  await warnings.click();
  await getRow("NormalReason").click();
  // The event itself does not mention a/data, so this button shows that the panel has reached the
  // Kustomization the event is about.
  await page.getByTestId("details-panel").getByRole("button", { name: "a/data" }).waitFor();
  await page.keyboard.press("Escape");

  const handle = page.getByRole("separator", { name: "Resize" });
  await handle.press("ArrowDown");
  await handle.press("ArrowDown");
  // No certain height is expected, just the same one after the reload. The last check makes sure
  // that the text can change at all, as a fixed one would pass too.
  const height = await handle.getAttribute("aria-valuetext");
  await page.reload();
  await expect.poll(() => handle.getAttribute("aria-valuetext")).toBe(height);
  await handle.press("Enter");
  await expect.poll(() => handle.getAttribute("aria-valuetext")).not.toBe(height);

  // Has to be set before the watch is cut, since the window's next attempt to watch is the request
  // that must get the 404. The pattern needs watch=1, so a plain listing doesn't use it up.
  cluster.answerNext(/kustomizations.*watch=1/, 404);
  cluster
    .getWatches()
    .find(({ path }) => path.includes("kustomizations"))
    ?.cut();
  await page.getByText("May be out of date: Kustomizations.").waitFor();
});

it("promotes rollouts and syncs applications, and says of which it could not", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await serveKinds(cluster, ["argoproj.io", "v1alpha1"], "Application", "Rollout");
  const base = `/apis/argoproj.io/v1alpha1/namespaces/${cluster.namespace}`;
  const argo = { apiVersion: "argoproj.io/v1alpha1" };
  // Steps count from 0, so index 1 in the paused status below is the pause and index 2 the
  // analysis.
  const steps = [{ setWeight: 20 }, { pause: {} }, { analysis: {} }];

  await cluster.create({
    ...argo,
    kind: "Rollout",
    metadata: { name: "shop" },
    spec: { strategy: { canary: { steps } } },
  });
  const paused = {
    phase: "Paused",
    stableRS: "a",
    currentPodHash: "b",
    currentStepIndex: 1,
    pauseConditions: [{ reason: "CanaryPauseStep" }],
  };
  await writeStatus(cluster, `${base}/rollouts/shop`, paused);

  // Both are out of sync, but busy already has an operation. Of the two syncs started together one
  // must therefore succeed and the other be refused, with a message for each.
  for (const name of ["web", "busy"]) {
    await cluster.create({
      ...argo,
      kind: "Application",
      metadata: { name },
      ...(name === "busy" && { operation: { sync: {} } }),
    });
    await writeStatus(cluster, `${base}/applications/${name}`, { sync: { status: "OutOfSync" } });
  }

  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  for (const name of ["road", "Argo CD", "Dashboard"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  await page.getByRole("button", { name: "Sync…", exact: true }).click();
  await page.getByRole("button", { name: "Sync 2 applications" }).click();
  await page.getByText(`Started to sync application ${cluster.namespace}/web`).waitFor();
  await page.getByText(`Failed to sync application ${cluster.namespace}/busy`).waitFor();
  await page.getByText("another operation is in progress").waitFor();
  // Read from the cluster, to see that the sync was asked for without deleting anything.
  const { body: web } = await cluster.request("GET", `${base}/applications/web`);
  expect(web.operation.sync.prune).toBe(false);

  await page.getByRole("row").filter({ hasText: "CanaryPauseStep" }).click();
  // Whatever meanwhile does happens between the question and the answer, when the user decides by
  // what the dialog was opened on.
  const answer = async (action: string, button: string, meanwhile = async () => {}) => {
    await page.getByTestId("details-panel").getByRole("button", { name: action }).click();
    const answerButton = page.getByRole("dialog").getByRole("button", { name: button });
    await answerButton.waitFor();
    await meanwhile();
    await answerButton.click();
  };
  const getRollout = async () => (await cluster.request("GET", `${base}/rollouts/shop`)).body;

  // Kubernetes gives an object a new resourceVersion when it changes, so an equal one proves that
  // Cancel has written nothing.
  const { resourceVersion } = (await getRollout()).metadata;
  await answer("Abort", "Cancel");
  expect((await getRollout()).metadata.resourceVersion).toBe(resourceVersion);

  // Somebody else has promoted it, so it is one step further than the user believes.
  await answer("Promote", "Promote", () =>
    writeStatus(cluster, `${base}/rollouts/shop`, {
      phase: "Progressing",
      currentStepIndex: 2,
      pauseConditions: null,
    }),
  );
  await page.getByText("it has changed in the meantime").waitFor();
  expect((await getRollout()).status.currentStepIndex).toBe(2);

  await writeStatus(cluster, `${base}/rollouts/shop`, paused);
  // The panel has to show the pause again before the next promotion, which would otherwise start
  // from the outdated state and be refused like the last.
  await page.getByTestId("details-panel").getByText("CanaryPauseStep").first().waitFor();
  await answer("Promote", "Promote");
  await page.getByText(`Promoted rollout ${cluster.namespace}/shop`).waitFor();
  expect((await getRollout()).status.pauseConditions).toBeUndefined();
});
