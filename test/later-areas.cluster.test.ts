/*
 * Checks a window whose later-features scripts are held back: keys must already work, and buttons
 * that arrive late must not move the others. The setup before each test reloads the page with
 * those scripts waiting, and the test lets them through with letAreasCome when it has seen the
 * early state.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { startCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

let page: Page;
let letAreasCome: () => void;

// A window that is drawn, while the other areas are still on their way.
beforeEach(async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const labels = { app: "web" };
  // No replicas are needed, as the tests use just the row of the Deployment.
  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name: "web" },
    spec: {
      replicas: 0,
      selector: { matchLabels: labels },
      template: { metadata: { labels }, spec: { containers: [{ name: "main", image: "web" }] } },
    },
  });
  const application = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(application.close);
  ({ page } = application);

  for (const name of ["road", "Workloads", "Deployments"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  // The resolver is taken out of the promise so that a test can end the wait, for all the held
  // requests at once.
  const { promise: areasMayCome, resolve } = Promise.withResolvers<void>();
  letAreasCome = resolve;
  // Set after the first load and before the reload, so that the window could be brought to the
  // list without any delay.
  await page.route("**/later-features*.js", async (route) => {
    await areasMayCome;
    await route.continue();
  });
  await page.reload();
});

it("shows at once what is asked for by the keys of the menu", async () => {
  const extensions = page.getByRole("treeitem", { name: "Extensions" });
  await page.getByRole("row").filter({ hasText: "web" }).first().waitFor();

  await page.keyboard.press("Control+Comma");

  await page.getByRole("tab", { name: "Preferences" }).waitFor();
  // Without this item the areas are still on their way, so Preferences must have opened without
  // them.
  expect(await extensions.count()).toBe(0);
  letAreasCome();
  await extensions.waitFor();
});

it("leaves the buttons above the details of an object where they are when others join them", async () => {
  const row = page.getByRole("row").filter({ hasText: "web" }).first();
  await row.click({ position: { x: 80, y: 10 } });
  const toolbar = page.getByTestId("details-panel").getByRole("toolbar");
  const getPlaces = () =>
    toolbar
      .getByRole("button")
      .evaluateAll((buttons) =>
        buttons.map((button) => [button.ariaLabel, button.getBoundingClientRect().x] as const),
      );
  // Measuring an empty toolbar would give no places, and the comparison at the end would then hold
  // for anything.
  await toolbar.getByRole("button", { name: "Delete" }).waitFor();
  const places = await getPlaces();

  letAreasCome();
  await toolbar.getByRole("button", { name: "Ask AI" }).waitFor();

  // New buttons may join, but each earlier pair of label and left edge has to be found unchanged:
  // ["Delete", 900] must not become ["Delete", 870].
  expect(await getPlaces()).toEqual(expect.arrayContaining(places));
});
