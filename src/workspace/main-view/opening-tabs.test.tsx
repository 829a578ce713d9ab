/*
 * Takes tabs that a feature declares through opening, selecting, a restart, a change of focus and
 * the loss of the feature that declares them. The first three tests open their tabs through
 * `openTab` of the declared kind and look at the page or at the focused element. The last one
 * writes a layout straight into the persisted state instead. Where a test restarts the
 * application, what it finds afterwards has come from what was kept.
 */
import { runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { getTabKind } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { mainViewTabHostKind } from "./contracts.ts";
import { mainViewSplitScreenFeature } from "./page/feature.ts";
import { persistedTabLayoutInjectable } from "./page/main-view.ts";
import { nextTabShortcutInjectable } from "./page/shortcuts.ts";

// All that a feature needs for tabs of its own

const reportTab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind()("report"),
  Title: ({ tabId }) => `Report on ${tabId}`,
  Component: ({ tabId }) => `${tabId} is fine.`,
});

const reportsFeature = getFeature({
  id: "reports",
  register: (di) => di.register(reportTab),
  dependencies: [mainViewSplitScreenFeature],
});

it("shows the tabs of a feature, and has them again after a restart", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature: reportsFeature });
  const { di, discover, startApplication, restartApplication } = application;
  // A function, because the page has to be queried again after every step.
  const getTabs = () =>
    discover.queryAllElements("main-view-tab").discovered.map(({ textContent }) => textContent);
  const getContent = () => discover.getSingleElement("tab-group").discovered.textContent;

  await startApplication();
  const openReport = di.inject2(reportTab.openTab)();
  await act(() => openReport({ tabId: "prod" }));
  await act(() => openReport({ tabId: "staging" }));
  expect(getTabs()).toEqual(["Report on prod", "Report on staging"]);
  expect(getContent()).toContain("staging is fine.");
  // A `tabId` can be open once within its kind. The second "prod" is refused with a rejection, and
  // the list after the restart still has two tabs.
  await expect(openReport({ tabId: "prod" })).rejects.toThrow("already open");

  // Selects the first tab, so that the restart has to bring back a real choice and not just the
  // tab opened last.
  await discover
    .queryAllElements("main-view-tab")
    .map((tab) => tab)[0]
    ?.click();
  expect(getContent()).toContain("prod is fine.");

  await restartApplication();
  expect(getTabs()).toEqual(["Report on prod", "Report on staging"]);
  expect(getContent()).toContain("prod is fine.");
});

it("takes whoever goes to the next tab by a key into its view, wherever he comes from", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature: reportsFeature });
  const { di, discover, startApplication } = application;
  const elsewhere = document.createElement("input");
  document.body.append(elsewhere);
  // The input hangs on the body, outside what the application renders, and would otherwise be left
  // there with its focus for the next test.
  onTestFinished(() => elsewhere.remove());

  await startApplication();
  const openReport = di.inject2(reportTab.openTab)();
  await act(() => openReport({ tabId: "prod" }));
  await act(() => openReport({ tabId: "staging" }));
  elsewhere.focus();
  // "staging" is selected and is the last of the two, so the next tab wraps round to "prod". The
  // shortcut is invoked directly, without a key event.
  await act(() => di.inject(nextTabShortcutInjectable).invoke(undefined));

  expect(discover.getSingleElement("tab-group").discovered.textContent).toContain("prod is fine.");
  // Had the focus stayed in the input, the text here would be empty. The role below shows that the
  // panel itself has the focus, not something inside it.
  expect(document.activeElement?.textContent).toContain("prod is fine.");
  expect(document.activeElement?.role).toBe("tabpanel");
});

it("leaves the keyboard to whoever types elsewhere when the feature of a tab joins, and else gives it to its view", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature: mainViewSplitScreenFeature });
  const { di, startApplication } = application;
  const searchTab = getTabKindInjectableBunch({
    tabHostKind: mainViewTabHostKind,
    kind: getTabKind()("search"),
    Title: () => "Search",
    // biome-ignore lint/a11y/noAutofocus: that is what it is about
    Component: () => <input aria-label="Search" autoFocus />,
  });
  const elsewhere = document.createElement("input");
  elsewhere.ariaLabel = "New name";
  document.body.append(elsewhere);
  onTestFinished(() => elsewhere.remove());
  // Registering changes what observers depend on, so it runs as one action, and inside `act` so
  // that rendering is done before the focus is read.
  const change = (by: () => void) => act(() => runInAction(by));
  const getFocused = () => document.activeElement?.ariaLabel;

  await startApplication();
  // Registered only after the start, as by a feature that joins a running application.
  di.register(searchTab);
  await act(() => di.inject2(searchTab.openTab)()({ tabId: "all" }));
  expect(getFocused()).toBe("Search");

  // The tab stays open in both rounds while its kind goes and comes back, which mounts an input
  // with `autoFocus` anew. In the first round the other input has the focus and must keep it. In
  // the second it has been blurred, nobody is typing, and "Search" gets the focus.
  for (const [focus, expected] of [
    [() => elsewhere.focus(), "New name"],
    [() => elsewhere.blur(), "Search"],
  ] as const) {
    // Taking the kind away removes its view together with the focused input, so the focus is set
    // only after this and before the kind returns.
    await change(() => di.deregister(searchTab));
    focus();
    await change(() => di.register(searchTab));
    expect(getFocused()).toBe(expected);
  }
});

it("shows what it can of the tabs that another version has kept", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature: reportsFeature });
  const { di, discover, startApplication, restartApplication } = application;
  await startApplication();
  const kept = await di.inject(persistedTabLayoutInjectable).promise();
  // The kept type joins the id of the feature and the kind, "reports" and "report", with a colon.
  const tab = { id: "1", type: "reports:report", kindTabId: "prod" };
  // The cast switches off the type check, so that the layout can be this sparse: one group with
  // one tab, and no word on which is selected.
  await act(() => runInAction(() => kept.set({ groups: [{ id: "g", tabs: [tab] }] } as never)));

  await restartApplication();
  // No title was kept, so this one is made afresh from `kindTabId`.
  expect(discover.getSingleElement("main-view-tab").discovered.textContent).toBe("Report on prod");
});
