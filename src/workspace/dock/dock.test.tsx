/*
 * Runs docks inside a fake application, with a small feature that adds a kind of tab called notes,
 * data kept for tabs of type logs, and two main view tabs that stand for clusters. Through these
 * the tests follow a tab from opening to closing: where it is rendered, who gets the keyboard,
 * what outlives a release or a restart, and what goes away with the tab. Each test starts an
 * application of its own, and changes that reach the page are wrapped in act.
 */
import { autorun } from "mobx";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  readDirectoryNamesInjectable,
  readFileAtomicallyInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import {
  clusterIdOfTabInjectionToken,
  createTabInjectionToken,
  mainViewItemInjectionToken,
  selectTabByIdInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { getTabKind } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import {
  closeReleasedTabInjectionToken,
  closeTabInjectionToken,
  dockTabHostKind,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDraftInjectionToken,
  pushTabInjectionToken,
  releasedTabsInjectionToken,
  releaseTabInjectionToken,
  takeBackTabInjectionToken,
} from "./contracts.ts";
import { dockInjectable } from "./page/docks.ts";
import { clusterScopedDockViewFeature } from "./page/feature.ts";

/**
 * Stands outside the kind of tab, so that a test can look at its calls.
 */
const onTabClose = vi.fn();

const notesTab = getTabKindInjectableBunch({
  tabHostKind: dockTabHostKind,
  kind: getTabKind()("notes"),
  // Title and content both carry the tab's id, and the content the dock's id too, so the rendered
  // text alone tells which tab of which dock is shown, as in "a of prod".
  Title: ({ tabId }) => `Notes ${tabId}`,
  Component: ({ tabHostId, tabId }) => (
    <textarea aria-label="notes" defaultValue={`${tabId} of ${tabHostId}`} />
  ),
  onTabClose: { instantiate: () => () => onTabClose },
});

/**
 * Each instantiation makes a new object. The tests compare by identity: the same object means that
 * the data was kept, another one that it was dropped and made anew.
 */
const searchOfLogs = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "search-of-logs",
  tabType: "logs",
  instantiate: () => ({ text: "" }),
});

/** The tabs "prod" and "staging" of the main view are each about the cluster of that name. */
const feature = getFeature({
  id: "notes",
  register: (di) =>
    di.register(
      notesTab,
      searchOfLogs,
      getInjectable({
        id: "cluster-of-tab",
        injectionToken: clusterIdOfTabInjectionToken,
        // The type of a main view tab doubles as its cluster id, which is also the id of the dock.
        // That is why "prod" can be passed to all three.
        instantiate: () => (tab) => tab.type,
      }),
      ...["prod", "staging"].map((type) =>
        getInjectable({
          id: `${type}-tab`,
          injectionToken: mainViewItemInjectionToken,
          instantiate: () => ({ type, title: type, content: () => null }),
        }),
      ),
    ),
  dependencies: [clusterScopedDockViewFeature],
});

// Both docks get a tab with the id "a", which must stay two tabs, as a tab is addressed by its
// dock and its id together.
it("shows the tabs of the cluster that the user looks at, also after a restart", async () => {
  const application = getApplicationFakeForBusinessFeature({ feature });
  const { di, discover, startApplication, restartApplication, getRendered } = application;
  const getTabs = () =>
    discover.queryAllElements("dock-tab").discovered.map(({ textContent }) => textContent);
  // The text content of a textarea is its default value, so this reads what the tab was rendered
  // with and not what is typed in it.
  const getNotes = () => getRendered()?.getByRole("textbox").query()?.textContent;

  await startApplication();
  const prodTab = await (await di.inject(createTabInjectionToken, "prod"))();
  const stagingTab = await (await di.inject(createTabInjectionToken, "staging"))();
  const openNotes = di.inject2(notesTab.openTab)();
  // The page renders the dock of the main view tab in front. Finding "a of prod" there shows that
  // opening a tab also brings the tab of its cluster to the front.
  await act(() => openNotes({ tabHostId: "prod", tabId: "a" }));
  expect(getNotes()).toBe("a of prod");
  await act(() => openNotes({ tabHostId: "staging", tabId: "a" }));
  await act(() => openNotes({ tabHostId: "staging", tabId: "b" }));
  expect(getTabs()).toEqual(["Notes a", "Notes b"]);
  expect(getNotes()).toBe("b of staging");

  const selectTab = await di.inject(selectTabByIdInjectionToken);
  // Nothing is opened here: choosing the other main view tab is enough to swap the docks, and prod
  // still has its own selected tab.
  await act(() => selectTab(prodTab));
  expect(getNotes()).toBe("a of prod");

  await restartApplication();
  expect(getNotes()).toBe("a of prod");

  // The keys act on what the user is in.
  await act(async () => (await di.inject(selectTabByIdInjectionToken))(stagingTab));
  // The focus has to be in the dock's content first, because the same keys would otherwise not
  // belong to the dock's shortcut scope.
  await act(() => getRendered()?.getByRole("textbox").element().focus());
  await act(() => userEvent.keyboard("{Control>}w{/Control}"));
  expect(getTabs()).toEqual(["Notes a"]);
  expect(onTabClose).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ tabHostId: "staging", tabId: "b" }),
  );
  // Ctrl+W closed "b", the selected tab of the dock, and left both tabs of the main view alone.
  expect(discover.queryAllElements("main-view-tab").discovered).toHaveLength(2);
});

// The two rows take the two ways in which a place counts as one to type in: by its tag, as the
// input does, and by its role, as the div does.
it.each([
  ["types", "input", "textbox"],
  ["has chosen a row", "div", "treeitem"],
])("gives the keyboard to no tab that comes while the user %s elsewhere", async (_, tag, role) => {
  const { di, startApplication, getRendered } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  await (await di.inject(createTabInjectionToken, "prod"))();
  const elsewhere = document.createElement(tag);
  elsewhere.role = role;
  // A div takes no focus by itself, so the tab index is needed for the second row.
  elsewhere.tabIndex = 0;
  elsewhere.textContent = "Elsewhere";
  // Appended to the body and thus outside the dock's section, which is what makes it count as
  // elsewhere.
  document.body.append(elsewhere);
  onTestFinished(() => elsewhere.remove());
  await act(() => di.inject2(notesTab.openTab)()({ tabHostId: "prod", tabId: "a" }));
  const { takesFocus } = di.inject(dockInjectable, "prod");
  expect(takesFocus.get()).toBe(true);

  // The textarea is a place to type as well, but it lies within the dock, so the click must not
  // take the flag away.
  await act(() => userEvent.click(getRendered()?.getByRole("textbox", { name: "notes" }) as never));
  expect(takesFocus.get()).toBe(true);

  await act(() => userEvent.click(elsewhere));
  expect(takesFocus.get()).toBe(false);
});

it("gives the keyboard to the tab that opens, not for a moment to the one before it", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  const open = await di.inject(pushTabInjectionToken, "prod");
  const { takesFocus, setTakesFocus, selectedTab } = di.inject(dockInjectable, "prod");
  await act(() => open({ id: "1", type: "logs", title: "Logs" }));
  // Opening the first tab has set the flag. It is cleared so that the second opening has to set it
  // again, which is the moment under test.
  setTakesFocus(false);

  const takers: unknown[] = [];
  // Notes the selected tab whenever the flag is on. Were the flag set before the tabs change, the
  // autorun would run in between and the list would read "1", "2". The first run adds nothing, as
  // the flag is off.
  onTestFinished(autorun(() => takesFocus.get() && takers.push(selectedTab.get()?.id)));
  await act(() => open({ id: "2", type: "logs", title: "Logs" }));

  expect(takers).toEqual(["2"]);
});

it("drops what a feature has for a tab with the tab", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  const open = await di.inject(pushTabInjectionToken, "prod");
  const close = await di.inject(closeTabInjectionToken, "prod");
  // Injects anew at each call, with an equal address but not the same object, so an identical
  // result means that the data is kept by the address.
  const getSearch = () => di.inject(searchOfLogs.data, { dockId: "prod", tabId: "1" });

  await act(() => open({ id: "1", type: "logs", title: "Logs" }));
  const search = getSearch();
  expect(getSearch()).toBe(search);

  await act(() => close("1"));
  // Asking again after the close makes new data, so the old object must not come back.
  expect(getSearch()).not.toBe(search);
});

it("keeps a tab that leaves the strip as it was, until it is taken back or closed", async () => {
  const { di, discover, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  const getTabs = () =>
    discover.queryAllElements("dock-tab").discovered.map(({ textContent }) => textContent);
  // This data shows whether the tab was forgotten. It has to survive the release and the return,
  // and to go with the final close.
  const getSearch = () => di.inject(searchOfLogs.data, { dockId: "prod", tabId: "1" });
  await startApplication();
  await (await di.inject(createTabInjectionToken, "prod"))();
  const open = await di.inject(pushTabInjectionToken, "prod");
  const release = await di.inject(releaseTabInjectionToken, "prod");
  const released = await di.inject(releasedTabsInjectionToken, "prod");
  const takeBack = await di.inject(takeBackTabInjectionToken, "prod");
  const close = await di.inject(closeReleasedTabInjectionToken, "prod");
  const tab = { id: "1", type: "logs", title: "Logs of web" };
  await act(() => open(tab));
  const search = getSearch();

  await act(() => release("1"));
  // The tab has moved from the strip to the released ones with its title and type unchanged.
  expect([getTabs(), released.get()]).toEqual([[], [tab]]);
  await act(() => takeBack("1"));
  expect([getTabs(), released.get()]).toEqual([["Logs of web"], []]);
  expect(getSearch()).toBe(search);

  await act(() => release("1"));
  // Closing a released tab ends it for good, unlike the release before it: it is in neither list,
  // and its data is dropped.
  await act(() => close("1"));
  expect([getTabs(), released.get()]).toEqual([[], []]);
  expect(getSearch()).not.toBe(search);
});

describe("what was typed in a tab", () => {
  const getTyping = async () => {
    const { di, startApplication, restartApplication } = getApplicationFakeForBusinessFeature({
      feature,
    });
    // Looks the draft up again at each call, so that the same function serves before and after the
    // restart. It waits for loading, since the text read earlier could lack what was kept.
    const getDraft = async () => {
      const tab = { dockId: "prod", tabId: "1" };
      const draft = di.inject(getDraftInjectionToken)(tab, "draft", () => false);
      await draft.untilLoaded();

      return draft;
    };
    await startApplication();
    const open = await di.inject(pushTabInjectionToken, "prod");
    await act(() => open({ id: "1", type: "logs", title: "Logs" }));
    (await getDraft()).set("typed");

    return {
      di,
      getTextAfterRestart: async () => {
        // Runs by hand what the application hands over before it unloads, so that the text set a
        // moment ago is handed over before the restart.
        for (const handOver of di.injectMany(handOverBeforeUnloadInjectionToken)) {
          handOver();
        }

        await restartApplication();

        return (await getDraft()).text.get();
      },
    };
  };

  it("is there after a restart", async () => {
    const { getTextAfterRestart } = await getTyping();
    expect(await getTextAfterRestart()).toBe("typed");
  });

  it("can still be reached when the list of the tabs was cut off on the disk", async () => {
    const { di, getTextAfterRestart } = await getTyping();
    const folder = `${await di.inject(directoryForUserDataInjectionToken)}/persisted-state`;
    const names = await di.inject(readDirectoryNamesInjectable)(folder);
    const isList = async (path: string) => {
      const text = await di.inject(readFileAtomicallyInjectionToken)(path);

      // Matches the file of the list itself. The copy has "copy-of-tabs" in the place of "tabs",
      // and what is kept for a single tab has "tab", so neither is touched. The part after prod
      // leaves room for whatever the key segment adds to the id.
      return text.isOk && /^{"storageKey":\["dock","prod[^"]*","tabs"/.test(text.value);
    };

    for (const path of (names.isOk ? names.value : []).map((name) => `${folder}/${name}`)) {
      if (await isList(path)) {
        // Half an object is no valid JSON, so the list can't be parsed after the restart and the
        // dock has to be made from the copy of its tabs.
        await di.inject(writeFileAtomicallyInjectionToken)(path, '{"storageKey":["dock"');
      }
    }

    expect(await getTextAfterRestart()).toBe("typed");
    const dock = di.inject(dockInjectable, "prod");
    // The state is that of an empty dock until loading is done, so the check has to wait.
    await dock.isLoaded();
    expect(dock.state.get()).toMatchObject({ tabs: [{ id: "1", title: "Logs" }], isOpen: true });
  });

  it("is gone with the tab, also if that was closed before the next pause", async () => {
    const { di, getTextAfterRestart } = await getTyping();
    const close = await di.inject(closeTabInjectionToken, "prod");
    // No pause lies between typing and closing. The hand-over that follows must not bring the text
    // back.
    await act(() => close("1"));
    expect(await getTextAfterRestart()).toBeUndefined();
  });
});
