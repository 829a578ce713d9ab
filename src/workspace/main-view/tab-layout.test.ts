/*
 * Checks the pure functions that change a tab layout, by comparing short texts that stand for
 * whole layouts. getLayout turns each text into a group with one tab per letter and its first tab
 * selected, and show turns a layout back into such texts with the selected tab in upper case. So
 * "Cb" is a group of c and b in which c is selected. Layouts are built through repairLayout, so
 * the starting points are already settled, with widths that add up to 1.
 */
import { describe, expect, it } from "vitest";
import {
  addTab,
  arrangeTabs,
  closeGroup,
  emptyLayout,
  gatherGroups,
  makePermanent,
  moveTab,
  removeTabs,
  repairLayout,
  selectTab,
  splitGroup,
  type TabLayout,
} from "./tab-layout.ts";

const toTab = (id: string) => ({ id, type: "page" });

/** Each text names the tabs of a group. */
const getLayout = (...groups: readonly string[]): TabLayout =>
  repairLayout({
    groups: groups.map((tabs, index) => ({
      id: `${index}`,
      tabs: [...tabs].map(toTab),
      selectedTabId: tabs[0],
      selectedTabHistory: [],
      width: 1,
    })),
  });

/** The selected tab is written large. */
const show = ({ groups }: TabLayout) =>
  groups.map(({ tabs, selectedTabId }) =>
    tabs.map(({ id }) => (id === selectedTabId ? id.toUpperCase() : id)).join(""),
  );

describe("tabs in groups", () => {
  it("open at the end, or in the place of the preview", () => {
    const preview = { isEphemeral: true };
    let layout = addTab(emptyLayout, toTab("a"), preview);
    layout = addTab(layout, toTab("b"), {});
    // The group is [a, b] with a as the preview. A new preview takes the place of a and not the
    // end, so c comes before b.
    layout = addTab(layout, toTab("c"), preview);
    expect(show(layout)).toEqual(["Cb"]);

    // Once c is permanent, the group has no preview to replace, so d is added at the end.
    layout = addTab(makePermanent(layout, "c"), toTab("d"), preview);
    expect(show(layout)).toEqual(["cbD"]);
  });

  it("leave the front to the one that was there before", () => {
    // The history is now a, c, b, with the latest last. Removing b brings back c, and removing b
    // and c brings back a. In a fresh "abc" the history holds just a, so removing a falls through
    // to the next tab, b.
    const layout = selectTab(selectTab(getLayout("abcd"), "c"), "b");

    expect(show(removeTabs(layout, ["b"]))).toEqual(["aCd"]);
    expect(show(removeTabs(layout, ["b", "c"]))).toEqual(["Ad"]);
    expect(show(removeTabs(getLayout("abc"), ["a"]))).toEqual(["Bc"]);
  });

  it.each([
    ["before another", (its: TabLayout) => moveTab(its, "b", "0", "a"), ["Ba", "C"]],
    [
      "to another group, which leaves none empty",
      (its: TabLayout) => moveTab(its, "c", "0"),
      ["abC"],
    ],
    ["with their group to its neighbour", (its: TabLayout) => closeGroup(its, "0"), ["Cab"]],
    [
      "into a new group",
      (its: TabLayout) => splitGroup(its, "0", { tabId: "c", newGroupId: "2", side: "left" }),
      ["C", "Ab"],
    ],
    [
      "nowhere, when their group would only be replaced",
      (its: TabLayout) => splitGroup(its, "1", { tabId: "c", newGroupId: "2", side: "left" }),
      ["Ab", "C"],
    ],
  ])("move %s", (_, change, expected) => {
    // Each case starts with a and b in group "0" and c in group "1". Moving c away empties group
    // "1", which then leaves. Splitting group "1" for its single tab c returns the layout as it
    // was.
    expect(show(change(getLayout("ab", "c")))).toEqual(expected);
  });

  it("fill the whole width, whichever groups leave", () => {
    // Two equal groups have 0.5 each. The split halves the first one, which gives 0.25, 0.25 and
    // 0.5.
    const layout = splitGroup(getLayout("ab", "c"), "0", {
      tabId: "b",
      newGroupId: "2",
      side: "right",
    });
    const getWidths = ({ groups }: TabLayout) => groups.map(({ width }) => width);

    expect(getWidths(layout)).toEqual([0.25, 0.25, 0.5]);
    // Without c, the widths 0.25 and 0.25 are divided by their sum of 0.5, so each becomes 0.5.
    expect(getWidths(removeTabs(layout, ["c"]))).toEqual([0.5, 0.5]);
    expect(getWidths(gatherGroups(layout))).toEqual([1]);
  });

  it("are repaired whatever was kept of them", () => {
    // The first group selects x, which it lacks, so its history decides for b. In the second group
    // b is dropped as a duplicate of the first group's, and c, the last tab left, is selected.
    const layout = repairLayout({
      focusedGroupId: "gone",
      groups: [
        { ...getLayout("ab").groups[0], selectedTabId: "x", selectedTabHistory: ["x", "b"] },
        { ...getLayout("bc").groups[0], id: "1", ephemeralTabId: "b" },
      ] as TabLayout["groups"],
    });

    expect(show(layout)).toEqual(["aB", "C"]);
    // The unknown focused group gives way to the first one, and the ephemeral mark goes because
    // its tab b was dropped from that group.
    expect(layout).toMatchObject({
      focusedGroupId: "0",
      groups: [{}, { ephemeralTabId: undefined }],
    });

    // None of these contains a group with a string id, so each ends as the empty layout with its
    // single group.
    for (const odd of [{}, null, "text", { groups: 5 }, { groups: [null, { tabs: [] }] }]) {
      expect(show(repairLayout(odd))).toEqual([""]);
    }

    // Of the three tabs just the last has a string id and type. The result is in lower case
    // because the group names no selected tab and repair doesn't choose one; the width that isn't
    // a number becomes 1.
    const groups = [{ id: "0", tabs: [null, { id: 5 }, { id: "a", type: "a" }], width: "wide" }];
    expect(show(repairLayout({ groups }))).toEqual(["a"]);
  });
});

describe("an arrangement of tabs", () => {
  const arrange = (layout: TabLayout, ...groups: readonly string[]) =>
    arrangeTabs(
      layout,
      { groups: groups.map((tabs) => ({ tabIds: [...tabs] })) },
      ["a", "b", "c", "d"],
      () => "new",
    );

  it("keeps the tabs that it doesn't name behind the others, and closes none", () => {
    // The unnamed d stays in the first group behind c and a. The second group doesn't exist yet,
    // so it is created for b.
    expect(show(arrange(getLayout("abcd"), "ca", "b"))).toEqual(["Cad", "B"]);
    // The last group of an arrangement also takes the unnamed tabs of the groups that leave: a
    // from its own, then c and d.
    expect(show(arrange(getLayout("ab", "c", "d"), "b"))).toEqual(["Bacd"]);
    // A group that is given no tabs stays as an empty one, unlike a group that loses its last tab
    // through removal.
    expect(show(arrange(getLayout("a", "b"), "ab", ""))).toEqual(["Ab", ""]);
  });

  it.each([
    [{ groups: [] }, "An arrangement needs at least one group."],
    [{ groups: [{ tabIds: ["x"] }] }, 'There is no tab "x" in the main view.'],
    [{ groups: [{ tabIds: ["a"] }, { tabIds: ["a"] }] }, 'Tab "a" is named more than once.'],
    [
      { groups: [{ tabIds: ["a"], widthShare: 0 }] },
      "A share of the width must be above 0 and at most 1, not 0.",
    ],
    [
      { groups: [{ tabIds: ["a"], widthShare: 1 }], focusedGroupIndex: 1.5 },
      "There is no group 1.5 to focus among the 1 given.",
    ],
  ])("is refused when it makes no sense: %j", (arrangement, message) => {
    // The visible ids hold a alone, so x is unknown. The checks run before the new layout is
    // built, and each case passes the earlier ones to reach the one it is meant for.
    expect(() => arrangeTabs(getLayout("a"), arrangement, ["a"], () => "new")).toThrow(message);
  });
});
