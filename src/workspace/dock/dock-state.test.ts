/*
 * Checks the pure dock changes on plain values: which tab is shown once others are closed, and
 * what becomes of a kept dock that is damaged.
 */
import { expect, it } from "vitest";
import {
  addTab,
  type DockState,
  emptyDock,
  removeTabs,
  repairDock,
  selectTab,
} from "./dock-state.ts";

/**
 * One tab for each character, so "abc" gives the tabs a, b and c, with c selected since addTab
 * selects what it adds.
 */
const getDock = (ids: string) =>
  Array.from(ids).reduce(
    (dock: DockState, id) => addTab(dock, { id, type: "terminal", title: id }),
    emptyDock,
  );

it.each([
  ["the next tab", "abc", "b", ["b"], "c"],
  ["the one before the last", "abc", "c", ["c"], "b"],
  ["the next that is left", "abcd", "b", ["b", "c"], "d"],
  ["the same tab while another is closed", "abc", "b", ["a"], "b"],
  ["no tab when all are closed", "ab", "a", ["a", "b"], undefined],
])("shows %s once tabs are closed", (_, ids, selected, closed, shown) => {
  const dock = removeTabs(selectTab(getDock(ids), selected), closed);

  expect([dock.selectedTabId, dock.isOpen]).toEqual([shown, shown !== undefined]);
});

it.each([
  [
    "a tab that is none",
    { ...getDock("ab"), tabs: [null, ...getDock("ab").tabs, { id: 5 }] },
    "ab",
  ],
  ["no tabs", { isOpen: true }, ""],
  ["nothing", null, ""],
])("makes sense of a dock that was kept with %s", (_, kept, ids) => {
  // The rows without a height get the 300 of emptyDock.
  const { tabs, height } = repairDock(kept);

  expect([tabs.map(({ id }) => id).join(""), height]).toEqual([ids, emptyDock.height]);
});
