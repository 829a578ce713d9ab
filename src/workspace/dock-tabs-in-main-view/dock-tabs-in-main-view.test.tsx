/*
 * Follows shells on one journey in a browser: opened in a dock, dragged among the main view's
 * tabs, kept over a restart, moved back by menu, and closed from either side. A small feature
 * supplies the `shell` tab type and a `pods` view, and the features it depends on supply the dock,
 * the main view and the moves between them. The steps build on one another, so an expectation
 * reads what the steps before it have left behind.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import {
  closeTabInjectionToken,
  dockTabContentInjectionToken,
  dockTabOnCloseInjectionToken,
  pushTabInjectionToken,
} from "#workspace/dock/contracts.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import {
  clusterIdOfTabInjectionToken,
  createTabInjectionToken,
  mainViewItemInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { dockTabsIntoMainViewFeature } from "./page/feature.ts";

/**
 * Collects its calls over the whole test, so that the last expectation can compare the full list
 * in order.
 */
const onClose = vi.fn();

/** Shells in the dock of a cluster, whose pods the main view shows. */
const feature = getFeature({
  id: "shells",
  register: (di) =>
    di.register(
      getInjectable({
        id: "shell",
        injectionToken: dockTabContentInjectionToken.for("shell"),
        // Both ids are in the text, so finding `shell 1 of prod` in the main view shows that they
        // came through the packed id `["prod","1"]` unswapped.
        instantiate:
          () =>
          ({ dockId, tabId }) =>
            `shell ${tabId} of ${dockId}`,
      }),
      getInjectable({
        id: "on-close",
        injectionToken: dockTabOnCloseInjectionToken.for("shell"),
        instantiate: () => onClose,
      }),
      getInjectable({
        id: "pods",
        injectionToken: mainViewItemInjectionToken,
        instantiate: () => ({ type: "pods", title: "Pods", content: () => null }),
      }),
      getInjectable({
        id: "cluster-of-pods",
        injectionToken: clusterIdOfTabInjectionToken,
        // A cluster's dock has the cluster's id, so this is the same `prod` whose dock the shells
        // are pushed to.
        instantiate: () => (tab) => (tab.type === "pods" ? "prod" : undefined),
      }),
    ),
  dependencies: [clusterScopedDockViewFeature, dockTabsIntoMainViewFeature],
});

it("gives a tab of the dock the room of the main view, until it closes or goes back", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature });
  const { di, discover, startApplication, restartApplication } = application;
  const getTabs = (kind: "dock-tab" | "main-view-tab") =>
    discover.queryAllElements(kind).discovered.map(({ textContent }) => textContent);
  const getContent = () => discover.getSingleElement("tab-group").discovered.textContent;
  const choose = async (tab: string, item: string) => {
    await act(() =>
      userEvent.click(page.getByRole("tab", { name: tab, exact: false }), { button: "right" }),
    );
    await act(() => userEvent.click(page.getByRole("menuitem", { name: item, exact: true })));
  };

  await startApplication();
  await (await di.inject(createTabInjectionToken, "pods"))();
  const openShell = await di.inject(pushTabInjectionToken, "prod");
  await act(() => openShell({ id: "1", type: "shell", title: "First" }));
  await act(() => openShell({ id: "2", type: "shell", title: "Second" }));

  await userEvent.dragAndDrop(
    page.getByRole("tab", { name: "First", exact: false }),
    page.getByRole("tab", { name: "Pods", exact: false }),
  );
  // The drop is not wrapped in `act` as the other steps are, so its result is polled for. Once it
  // is there, the next two expectations can read the page at once.
  await expect.poll(() => getTabs("main-view-tab")).toEqual(["Pods", "First"]);
  expect(getTabs("dock-tab")).toEqual(["Second"]);
  expect(getContent()).toContain("shell 1 of prod");

  // Both sides have to remember the move: the main view that it shows the shell, and the dock that
  // it leaves it out.
  await restartApplication();
  expect(getTabs("dock-tab")).toEqual(["Second"]);
  expect(getContent()).toContain("shell 1 of prod");

  await choose("First", "Move back to the dock");
  expect(getTabs("main-view-tab")).toEqual(["Pods"]);
  expect(getTabs("dock-tab")).toEqual(["First", "Second"]);
  // Moving a tab is not closing it. A call here would mean that the shell had been ended on its
  // way back.
  expect(onClose).not.toHaveBeenCalled();

  await choose("First", "Move to the main view");
  await choose("Second", "Move to the main view");
  // As shells do that have ended.
  const close = await di.inject(closeTabInjectionToken, "prod");
  // Closed by the dock while the main view shows it, so the main view's tab has to go too.
  await act(() => close("1"));
  expect(getTabs("main-view-tab")).toEqual(["Pods", "Second"]);

  // The other direction: the main view's tab is closed, and the dock has to close its own.
  await choose("Second", "Close");
  expect(getTabs("dock-tab")).toEqual([]);
  // One call for each shell, whichever side began the closing.
  expect(onClose.mock.calls).toEqual([
    [{ dockId: "prod", tabId: "1" }],
    [{ dockId: "prod", tabId: "2" }],
  ]);
});
