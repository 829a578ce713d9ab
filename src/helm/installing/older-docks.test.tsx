/*
 * Checks that tabs for installing charts leave the docks of single pages and arrive in the dock of
 * their cluster. The test opens one such tab in the older dock of three pages, two of which belong
 * to the cluster prod, and runs the migration by hand. Then it reads the titles and the input in
 * the new dock, and waits for the older docks to be empty.
 */
import { expect, it } from "vitest";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { toOlderDockId } from "#resources/older-docks/contracts.ts";
import { kubernetesResourceKindTabType, showTabInjectionToken } from "#resources/tabs/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { substitute } from "#testing/overrides.ts";
import { act } from "#testing/page/act.ts";
import {
  getTabInputInjectionToken,
  openTabForInputInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { createTabInjectionToken } from "#workspace/main-view/contracts.ts";
import { installHelmChartTabFeature } from "./page/feature.ts";
import { migrateIntoClusterScopedDockViewsInjectable } from "./page/older-docks.ts";
import { installChartTabType } from "./page/tab-data.ts";

it("moves the charts to install from the docks of pages into those of their clusters", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({
    feature: installHelmChartTabFeature,
  });
  // Requests to the cluster get a 503, so the pages can be opened without a cluster.
  substitute(di, fetchFromClusterInjectionToken, async () => new Response(null, { status: 503 }));
  await startApplication();
  const showPage = await di.inject(showTabInjectionToken);
  const pages = [
    await showPage({ clusterId: "prod", resource: "/api/pods" }),
    await showPage({ clusterId: "prod", resource: "/api/services" }),
    // Nobody knows its cluster any more.
    await (await di.inject(createTabInjectionToken, kubernetesResourceKindTabType))(),
  ];
  const getTitles = async (dockId: string) =>
    (await di.inject(tabsInjectionToken, dockId)).get().map(({ title }) => title);

  // The index ties a tab to its page: page 0 gets Chart 0, page 1 Chart 1, and the page without a
  // cluster Chart 2.
  for (const [index, page] of pages.entries()) {
    await di.inject(
      openTabForInputInjectionToken,
      toOlderDockId(page),
    )({
      type: installChartTabType,
      title: `Chart ${index}`,
      input: { name: `chart-${index}`, repo: "stable", version: "1.0.0", clusterId: "prod" },
    });
  }

  await act(di.inject(migrateIntoClusterScopedDockViewsInjectable));

  // Chart 2 is absent although its input names prod: the cluster comes from the page of the dock,
  // not from the chart.
  expect(await getTitles("prod")).toEqual(["Chart 0", "Chart 1"]);
  // The defaults satisfy the type checker when the dock is empty. The id is then an empty string.
  const [{ id: tabId = "" } = {}] = (await di.inject(tabsInjectionToken, "prod")).get();
  const input = await di.inject(getTabInputInjectionToken)({ dockId: "prod", tabId }).promise();
  expect(input.get()).toMatchObject({ name: "chart-0" });
  // Polled, as the older docks may become empty a little later. Chart 2 goes too, though it was
  // moved nowhere.
  await expect
    .poll(() => Promise.all(pages.map((page) => getTitles(toOlderDockId(page)))))
    .toEqual([[], [], []]);
});
