/*
 * Compares the menu entries made from flat lists of items with the expected trees, covering
 * nesting, separators and lost parents.
 */
import { expect, it } from "vitest";
import { type ResolvedTrayMenuItem, toTrayMenuOptions } from "./menu-options.ts";

const click = () => {};
const item = (id: string, parentId?: string): ResolvedTrayMenuItem => ({
  id,
  ...(parentId && { parentId }),
  label: `Label of ${id}`,
  enabled: true,
  tooltip: `Tip of ${id}`,
  click,
});
/**
 * The entry as expected apart from its type, with `tooltip` renamed to `toolTip`.
 */
const option = (id: string) => ({
  id,
  label: `Label of ${id}`,
  enabled: true,
  toolTip: `Tip of ${id}`,
});

// In the last case "below" does have its parent in the list, but that parent hangs from "nowhere",
// so neither is reached from the top.
it.each([
  {
    what: "items below another as its submenu",
    items: [item("a"), item("b", "a"), item("c")],
    options: [
      { ...option("a"), type: "submenu", submenu: [{ ...option("b"), type: "normal", click }] },
      { ...option("c"), type: "normal", click },
    ],
  },
  {
    what: "a separator with nothing but its id",
    items: [{ id: "line", separator: true as const }],
    options: [{ id: "line", type: "separator" }],
  },
  {
    what: "nothing of an item whose parent is not there",
    items: [item("lost", "nowhere"), item("below", "lost")],
    options: [],
  },
])("gives $what", ({ items, options }) => {
  expect(toTrayMenuOptions(items)).toEqual(options);
});
