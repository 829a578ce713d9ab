/*
 * Tests the history of tabs in a fake application: it opens tabs of a small kind, presses the
 * shortcuts for back and forward, and checks which tab is selected. Each step builds on the
 * history and the tabs that the earlier ones left, so their order matters.
 */
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { closeTabInjectionToken, mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { historyNavigationFeature } from "#workspace/navigation/history/page/feature.ts";
import { getTabKind, selectedTabInjectionToken } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { mainViewTabHistoryFeature } from "./page/feature.ts";

/**
 * The tab's id serves as title and content, so a page needs no data.
 */
const page = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind()("page"),
  Title: ({ tabId }) => tabId,
  Component: ({ tabId }) => tabId,
});

const feature = getFeature({
  id: "pages",
  register: (di) => di.register(page),
  dependencies: [historyNavigationFeature, mainViewSplitScreenFeature, mainViewTabHistoryFeature],
});

it("leads back and forward through the tabs that the user has looked at", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature });
  const { di, discover, startApplication, restartApplication } = application;
  const getPage = () => di.inject(selectedTabInjectionToken.for(mainViewTabHostKind)).get()?.tabId;
  const press = (key: string) => act(() => userEvent.keyboard(`{Alt>}{${key}}{/Alt}`));

  await startApplication();
  const open = di.inject2(page.openTab)();

  for (const tabId of ["a", "b", "c"]) {
    await act(() => open({ tabId }));
  }

  // From `c`, two presses lead over `b` to `a`. That is the oldest visit, so the third press
  // changes nothing.
  await press("ArrowLeft");
  await press("ArrowLeft");
  expect(getPage()).toBe("a");
  await press("ArrowLeft");
  expect(getPage()).toBe("a");

  // Closed tabs are passed over, and the tab that comes in their place is no visit.
  const closeTab = (index: number) =>
    act(() =>
      di.inject(closeTabInjectionToken)(
        discover.queryAllElements("main-view-tab").attributeValues[index] ?? "",
      ),
    );
  // The tabs are `a`, `b` and `c`, so index 1 is `b`. Forward from `a` must then reach `c`.
  await closeTab(1);
  await press("ArrowRight");
  expect(getPage()).toBe("c");

  // Going back starts from what is there, and not from what was closed.
  await act(() => open({ tabId: "d" }));
  // With `b` gone, the tabs are `a`, `c` and `d`, so index 2 is `d`.
  await closeTab(2);
  expect(getPage()).toBe("c");
  await press("ArrowLeft");
  expect(getPage()).toBe("a");

  // The tab `a` was in front before the restart. Only `c` is brought to the front by hand
  // afterwards, and going back must still find `a`.
  await restartApplication();
  await act(() => di.inject2(page.focusTab)()({ tabId: "c" }));
  await press("ArrowLeft");
  expect(getPage()).toBe("a");
});
