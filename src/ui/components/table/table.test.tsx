/*
 * Tests the table in a real browser, since much of what is checked here is where rows and cells
 * end up on the page. `renderTable` draws it in a box of 400 by 300 pixels, inside a component
 * that holds the state, so clicks and drags take effect as they would in use. Tests then act as a
 * user does or pass other props through `update`, and read the outcome from the DOM. Changes that
 * arrive after a scroll or a render are polled for, whereas what must hold at once after an update
 * is read directly.
 */
import { type ComponentProps, useState } from "react";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { tableId } from "./contracts.ts";
import { tableFeature } from "./feature.ts";
import { Table } from "./table.tsx";
import { getInitialTableState, type TableState, useOnStateChangeFor } from "./table-state.ts";

type Pod = { readonly name: string; readonly restarts?: number };
/**
 * A test gives just the props in which it differs from the defaults of `renderTable`.
 */
type Options = Partial<ComponentProps<typeof Table<Pod>>>;

/**
 * Gets the name of a row whenever its name cell is rendered, which shows what React has drawn
 * again.
 */
const drawn = vi.fn();
beforeEach(() => drawn.mockReset());

/**
 * The name has no size and so takes the free width. The menu has neither a header nor a value to
 * sort by, and can be neither resized nor dragged.
 */
const columns = [
  {
    id: "name",
    header: "Name",
    renderValue: ({ name }: Pod) => {
      drawn(name);

      return name;
    },
    accessorFn: ({ name }: Pod) => name,
  },
  {
    id: "restarts",
    header: "Restarts",
    renderValue: ({ restarts }: Pod) => restarts,
    accessorFn: ({ restarts }: Pod) => restarts,
    size: 100,
  },
  { id: "menu", renderValue: () => "…", size: 40, enableResizing: false, enableDragging: false },
];

/**
 * Chosen for the edge cases of sorting: "web-9" belongs before "web-10" although "1" comes before
 * "9" as a character, and "db" has no restarts.
 */
const pods: readonly Pod[] = [
  { name: "web-10", restarts: 1 },
  { name: "db" },
  { name: "web-9", restarts: 12 },
];

const renderTable = async (options: Options = {}) => {
  // Written at each render of `Pods`, so that `getState` gives the latest state to a test outside
  // React.
  let state: TableState | undefined;

  // The props come last on the table, so a test can replace the data or the columns, and also take
  // the state into its own hands.
  const Pods = (props: Options) => {
    const [held, setState] = useState(getInitialTableState);
    state = held;

    return (
      <Div $flex={{ direction: "vertical" }} style={{ width: 400, height: 300 }}>
        <Table
          id={tableId("pods")}
          columns={columns}
          data={pods}
          getRowId={({ name }) => name}
          state={held}
          onStateChange={useOnStateChangeFor(held, setState)}
          {...props}
        />
      </Div>
    );
  };

  const screen = await renderElements(<Pods {...options} />, tableFeature);
  // The first row is the head. Tests that index rows by `nth` therefore find the first row of data
  // at 1.
  await expect.element(page.getByRole("row").first()).toBeVisible();

  return {
    getState: () => state,
    // Changes are laid over the options of the first render, not over those of an earlier update:
    // what should last has to be passed again.
    update: (changed: Options) => screen.rerender(<Pods {...options} {...changed} />),
  };
};

/**
 * In the order of the document, including rows that are drawn but lie outside the view.
 */
const getRows = () =>
  [...document.querySelectorAll("[data-row]")].map((row) => row.getAttribute("data-row"));
/**
 * The head is the one row without `data-row`. Widths are rounded, as layout can yield fractions of
 * a pixel.
 */
const getHeadWidths = () =>
  [...document.querySelectorAll("[role=row]:not([data-row]) > *")].map((cell) =>
    Math.round(cell.getBoundingClientRect().width),
  );

const given = ["web-10", "db", "web-9"];

// Texts sort upwards at first, numbers downwards: 12 for "web-9" comes before 1 for "web-10". "db"
// stays last both ways under Restarts, since rows without a value aren't turned round with the
// rest.
it.each([
  ["Name", ["db", "web-9", "web-10"], ["web-10", "web-9", "db"]],
  ["Restarts", ["web-9", "web-10", "db"], ["web-10", "web-9", "db"]],
])("sorts by %s, then the other way round, then no more", async (header, first, second) => {
  await renderTable();

  for (const expected of [first, second, given]) {
    await userEvent.click(page.getByText(header));
    await expect.poll(getRows).toEqual(expected);
  }
});

it("draws again only the rows that change", async () => {
  const { update } = await renderTable();
  // Forgets the calls of the first render, so that those counted below come from the update alone.
  drawn.mockReset();

  // `with` copies the array but keeps the other two row objects, which is how the table can know
  // them as unchanged.
  await update({ data: pods.with(1, { name: "db", restarts: 1 }) });

  await expect.element(page.getByRole("row", { name: /db 1/ })).toBeVisible();
  expect(drawn.mock.calls).toEqual([["db"]]);
});

it("gives the free width to the name, until the user has resized a column", async () => {
  const { getState } = await renderTable();
  // Of 400px, the columns of 100 and 40 leave 260 for the name.
  await expect.poll(getHeadWidths).toEqual([260, 100, 40]);

  // The second separator is that of Restarts. Dragging it from 4 to 34 adds 30px to its 100.
  const separator = page.getByRole("separator").nth(1);
  await userEvent.dragAndDrop(separator, separator, {
    sourcePosition: { x: 4, y: 8 },
    targetPosition: { x: 34, y: 8 },
    force: true,
    // In one step, the browser would not take it for a drag of what lies there by now.
    steps: 5,
  });

  // The name keeps its 260px although the sum is now 430, wider than the box.
  await expect.poll(getHeadWidths).toEqual([260, 130, 40]);
  // The widths of all columns are stored, not just that of the dragged one. Otherwise the name
  // would have none to keep.
  expect(getState()?.columnSizing).toEqual({ name: 260, restarts: 130, menu: 40 });
});

it("keeps the width that the user has given a column when others come", async () => {
  const sorted = { ...getInitialTableState(), columnSizing: { name: 300, restarts: 130 } };
  // Both columns have a stored width, but just that of Restarts counts as chosen by the user. The
  // 300px of the name may be given up.
  const extraInfo = { userResizedColumnsManually: true, resizedColumnIds: ["restarts"] };
  // A mock in place of the real handler: the state changes no sooner than the test passes it on.
  const onStateChange = vi.fn();
  const { update } = await renderTable({ state: { ...sorted, extraInfo }, onStateChange });
  const node = { id: "node", renderValue: () => "", size: 60 };

  await update({ columns: [...columns, node] });
  // The new column makes the table ask for a change, as a function of the state. It is applied by
  // hand and handed back with the next update.
  const [[change]] = onStateChange.mock.calls as [[(state: TableState) => TableState]];
  await update({ columns: [...columns, node], state: change({ ...sorted, extraInfo }) });

  // 400 less 130, 40 and 60 leaves 170 for the name.
  await expect.poll(getHeadWidths).toEqual([170, 130, 40, 60]);
});

it("lets columns be dragged to the places of others, but not of those that stay", async () => {
  const { getState } = await renderTable();
  const restarts = page.getByText("Restarts");

  // The last column is the menu, which can't be dragged, so this first drop must change nothing.
  await userEvent.dragAndDrop(restarts, page.getByRole("columnheader").last());
  await userEvent.dragAndDrop(restarts, page.getByText("Name"));

  // Had the first drop counted, the order would show it here.
  await expect.poll(() => getState()?.columnOrder).toEqual(["restarts", "name"]);
  // The cells follow the head: restarts, name, menu.
  await expect.element(page.getByRole("row").nth(1)).toHaveTextContent("1web-10…");
});

it("leaves its columns alone when it is not configurable", async () => {
  await renderTable({ configurable: false });

  expect(document.querySelectorAll("[draggable], [role=separator]")).toHaveLength(0);
});

it("activates rows, but not by a click into a cell that acts itself", async () => {
  const activated = vi.fn();
  const selected = vi.fn();
  // A cell with `$onClickFor` has a handler of its own. A click there must not reach `onRowClick`
  // as well.
  const select = { id: "select", renderValue: () => "☐", meta: { $onClickFor: () => selected } };
  await renderTable({
    onRowClick: ({ name }) => activated(name),
    columns: [select, ...columns],
  });

  await userEvent.click(page.getByText("db"));
  await userEvent.click(page.getByText("☐").first());

  // The second click went to the row of "web-10", which is missing here as it should be.
  expect(activated.mock.calls).toEqual([["db"]]);
  expect(selected).toHaveBeenCalledOnce();
});

it("leads from row to row by the arrow keys", async () => {
  const activated = vi.fn();
  await renderTable({ onRowClick: ({ name }) => activated(name) });
  // The keys work from the row that has the focus, so the test has to put it there first.
  (page.getByRole("row").nth(1).element() as HTMLElement).focus();

  // From "web-10" down to "db" and "web-9". The third press finds no further row and stays, so one
  // step up leads back to "db".
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Enter}");

  expect(activated.mock.calls).toEqual([["db"]]);
});

it("leads to the last row and the first by End and Home, however far they are", async () => {
  const data = Array.from({ length: 10_000 }, (_, index) => ({ name: `pod-${index}` }));
  await renderTable({ data, onRowClick: vi.fn() });
  (page.getByRole("row").nth(1).element() as HTMLElement).focus();
  // The row at the far end isn't drawn when the key is pressed. The focus can arrive there only
  // after a scroll and a render, hence the polling.
  const getFocused = () => (document.activeElement as HTMLElement).dataset.row;

  await userEvent.keyboard("{End}");
  await expect.poll(getFocused).toBe("pod-9999");
  await userEvent.keyboard("{ArrowUp}");
  await expect.poll(getFocused).toBe("pod-9998");
  await userEvent.keyboard("{Home}");
  await expect.poll(getFocused).toBe("pod-0");
});

it("stays at the row that has the focus when hundreds come above it, unless the user has scrolled on", async () => {
  const getPods = (prefix: string) =>
    Array.from({ length: 500 }, (_, index) => ({ name: `${prefix}-${index}` }));
  // Distinct prefixes keep the ids of the three lists apart. A list put in front then moves the
  // known rows down by 500 places.
  const [first, second, third] = ["a", "b", "c"].map(getPods) as [Pod[], Pod[], Pod[]];
  const { update } = await renderTable({ data: third, onRowClick: vi.fn() });
  const table = page.getByRole("table").element();
  // After the head, "c-0" and "c-1", this is "c-2".
  const row = page.getByRole("row").nth(3).element() as HTMLElement;
  row.focus();
  // Measured after the focus, which may itself scroll the table.
  const { top } = row.getBoundingClientRect();

  // It is the same element, so what is open in it stays, too.
  await update({ data: [...second, ...third] });
  // Checked without polling: a jump that is corrected later would be seen by the user.
  expect(document.activeElement).toBe(row);
  expect(row.dataset.row).toBe("c-2");
  expect(row.getBoundingClientRect().top).toBe(top);

  // By scrolling away, the user gives up the hold that the focus had. Waiting for "b-0" makes sure
  // that the table has noticed.
  table.scrollTop = 0;
  await expect.poll(getRows).toContain("b-0");
  await update({ data: [...first, ...second, ...third] });
  await expect.poll(getRows).toContain("a-0");
  // Still at the top, so the newest rows are in view rather than the focused one.
  expect(table.scrollTop).toBe(0);
});

it("keeps a row in its place while its menu is open, however many come above it one by one", async () => {
  // The highest number comes first. A count that is larger by one thus puts one new row on top and
  // leaves the others with their ids.
  const getPods = (count: number) =>
    Array.from({ length: count }, (_, index) => ({ name: `pod-${count - index}` }));
  const Opener = () => <button type="button" data-shows-menu />;
  const { update } = await renderTable({
    data: getPods(50),
    columns: [columns[0], { id: "opener", renderValue: Opener }] as never,
  });
  const row = document.querySelector<HTMLElement>('[data-row="pod-48"]');
  const opener = row?.querySelector("button");

  // Each opener is drawn with the mark of an open menu. It is left on that of "pod-48" alone, so
  // that there is one row to hold.
  for (const other of document.querySelectorAll("[data-shows-menu]")) {
    other.toggleAttribute("data-shows-menu", other === opener);
  }

  const top = row?.getBoundingClientRect().top;

  // 29 rows come one at a time, 1,044px in all. That is far more than the height of the box, so
  // without the hold the row would be pushed out of view.
  for (let count = 51; count < 80; count++) {
    await update({ data: getPods(count) });
  }

  // A row drawn anew elsewhere would look the same, but would have lost the open menu.
  expect(row?.isConnected).toBe(true);
  expect(row?.getBoundingClientRect().top).toBe(top);
});

it("keeps the row in view that has the focus while others come above it one by one", async () => {
  const getPods = (count: number) =>
    Array.from({ length: count }, (_, index) => ({ name: `pod-${count - index}` }));
  const { update } = await renderTable({ data: getPods(50), onRowClick: vi.fn() });
  const row = document.querySelector<HTMLElement>('[data-row="pod-48"]');
  row?.focus();

  for (let count = 51; count < 80; count++) {
    await update({ data: getPods(count) });
  }

  expect(document.activeElement).toBe(row);
  // Unlike with an open menu, the row may move here, as long as it stays in view.
  await expect.element(row).toBeInViewport();
  await userEvent.keyboard("{ArrowDown}");
  // The step down starts from the held row, so the table still knows its place in the longer list.
  expect((document.activeElement as HTMLElement).dataset.row).toBe("pod-47");
});

// Each letter stands for a row, and each text for the list after one more update. In the last
// case, "e" goes from the third place to the sixth and then to the first.
it.each<[what: string, ...lists: string[]]>([
  ["others come above it", "cdefgh", "bcdefgh", "abcdefgh"],
  ["others go above it", "abcdefgh", "bcdefgh", "cdefgh"],
  ["hundreds come above it", "cdefgh", `${"+".repeat(300)}cdefgh`, `${"+".repeat(400)}cdefgh`],
  ["it is sorted to elsewhere", "cdefgh", "hcdfge", "ehgfcd"],
])(
  "keeps the row under the mouse in its place while %s, and gives that up as it leaves",
  async (_what, ...lists) => {
    // Each "+" gets its index, as ids must not repeat. `restarts` is the index, too, so sorting by
    // it yields the order of the letters.
    const [first, ...others] = lists.map((names) =>
      [...names].map((name, index) => ({ name: name.replace("+", `+${index}`), restarts: index })),
    );
    // With a sorted table, the order under the mouse can differ from the one that the sorting asks
    // for.
    const sorting = [{ id: "restarts", desc: false }];
    const { update } = await renderTable({
      data: first ?? [],
      state: { ...getInitialTableState(), sorting },
    });
    const row = document.querySelector<HTMLElement>('[data-row="e"]');
    await userEvent.hover(page.getByText("e", { exact: true }));
    const top = row?.getBoundingClientRect().top;

    for (const data of others) {
      await update({ data });
      // The same element must still be under the mouse, not another row with the same text.
      expect(row?.matches(":hover")).toBe(true);
      expect(row?.getBoundingClientRect().top).toBe(top);
    }

    await userEvent.unhover(document.body);
    const names = others.at(-1)?.map(({ name }) => name);
    // Once the mouse has left, the sorted order applies in full, from the top. For "abcdefgh", the
    // first three are "a", "b" and "c".
    await expect.poll(() => getRows().slice(0, 3)).toEqual(names?.slice(0, 3));
    expect(page.getByRole("table").element().scrollTop).toBe(0);
  },
);

it("keeps the row in its place that the wheel has brought under the mouse, and shows the newest to who went back to the top", async () => {
  const getPods = (count: number) =>
    Array.from({ length: count }, (_, index) => ({ name: `pod-${count - index}` }));
  const { update } = await renderTable({ data: getPods(50) });
  const table = page.getByRole("table").element();
  const getHovered = () => document.querySelector<HTMLElement>("[data-row]:hover");
  await userEvent.hover(page.getByRole("table"));
  // As if the mouse had rested for long.
  await userEvent.keyboard("{Shift}");

  // Waits for the named row to be under the mouse, then checks that the same element doesn't move
  // as new rows come.
  const expectHeld = async (name: string, count: number) => {
    await expect.poll(() => getHovered()?.dataset.row).toBe(name);
    const row = getHovered();
    const top = row?.getBoundingClientRect().top;
    await update({ data: getPods(count) });
    expect(row?.getBoundingClientRect().top).toBe(top);
  };

  // The one that tests have moves the mouse, too.
  getHovered()?.dispatchEvent(new WheelEvent("wheel", { bubbles: true }));
  // 360px are ten rows. The mouse rests at the middle, 150px down, of which the head takes 36: 360
  // + 114 = 474 lies in the row at index 13, and 50 - 13 gives "pod-37".
  table.scrollTop = 360;
  await expectHeld("pod-37", 53);

  await userEvent.wheel(page.getByRole("table"), { delta: { y: -table.scrollTop } });
  // At the top of 53 rows, 114px down is index 3, thus "pod-50".
  await expectHeld("pod-50", 55);
  await userEvent.unhover(document.body);
  // The user had gone back to the top, so that is where the table returns when the mouse leaves.
  await expect.poll(() => table.scrollTop).toBe(0);
});

it("shows what has come at the top once the mouse has rested for long, also when nothing else changes", async () => {
  const { update } = await renderTable({ data: pods });
  await userEvent.hover(page.getByText("db"));
  // Bound before the spy takes its place. Calling `performance.now` within the mock would call the
  // mock again without end.
  const now = performance.now.bind(performance);
  const clock = vi.spyOn(performance, "now").mockImplementation(() => now() + 4_000);
  // Restores the clock also when an expectation fails, so that later tests don't run four seconds
  // ahead.
  onTestFinished(() => clock.mockRestore());
  await update({ data: [{ name: "new" }, ...pods] });
  const { top } = page.getByRole("table").element().getBoundingClientRect();
  const getTop = () => page.getByText("new").element().getBoundingClientRect().top;
  // Right after the update, the new row is still hidden behind the head, which is 36px high.
  expect(getTop()).toBeLessThan(top + 36);
  // It then comes into view without a further update or a move of the mouse.
  await expect.poll(getTop).toBe(top + 36);
});

it("takes no click for the row that has just come under the mouse in the place of one that is gone", async () => {
  const onRowClick = vi.fn();
  const getPods = (names: string) => [...names].map((name) => ({ name }));
  const { update } = await renderTable({ data: getPods("abcdef"), onRowClick });
  const { top } = page.getByText("c", { exact: true }).element().getBoundingClientRect();
  await userEvent.hover(page.getByText("c", { exact: true }));

  // "c" is gone and two rows came on top. "d" must take the place of "c" under the mouse, although
  // its index went from 3 to 5.
  await update({ data: getPods("12abdef") });
  const next = page.getByText("d", { exact: true });
  expect(next.element().getBoundingClientRect().top).toBe(top);
  await userEvent.click(next);
  // The user may have aimed at "c", so this click must not count for "d".
  expect(onRowClick).not.toHaveBeenCalled();

  // This row didn't slip under the resting mouse, so its click counts at once.
  await userEvent.click(page.getByText("e", { exact: true }));
  expect(onRowClick).toHaveBeenCalledExactlyOnceWith({ name: "e" });
  await expect
    .poll(async () => {
      // Clicks on "d" are refused for a while only. They are repeated until one counts.
      await userEvent.click(next);

      return onRowClick.mock.lastCall;
    })
    .toEqual([{ name: "d" }]);
});

it("draws of 10,000 rows only those in view", async () => {
  const data = Array.from({ length: 10_000 }, (_, index) => ({ name: `pod-${index}` }));
  await renderTable({ data });
  await expect.element(page.getByText("pod-0", { exact: true })).toBeVisible();

  // Rows are 36px high, so this brings "pod-5000" to the top.
  page.getByRole("table").element().scrollTop = 36 * 5_000;

  await expect.element(page.getByText("pod-5000")).toBeVisible();
  // About seven rows fit below the head. The limit leaves room for those drawn beyond the view.
  expect(getRows().length).toBeLessThan(25);
});

it("draws of 300 columns only those in view, each in its place", async () => {
  const many = Array.from({ length: 300 }, (_, index) => ({
    id: `column-${index}`,
    header: `Column ${index}`,
    // The text names its column, so a cell drawn in the wrong place would be found out.
    renderValue: () => `value ${index}`,
    size: 100,
  }));
  await renderTable({ columns: [...columns.slice(0, 1), ...many] });
  await expect.element(page.getByText("value 1", { exact: true }).first()).toBeVisible();

  page.getByRole("table").element().scrollLeft = 20_000;

  const cell = page.getByText("value 200", { exact: true }).first();
  await expect.element(cell).toBeVisible();
  const left = (element: Element) => element.getBoundingClientRect().left;
  // Head and rows are separate grids. Both have to make up for the columns left out in the same
  // way, or the cells would drift from their headers.
  expect(left(cell.element())).toBe(
    left(page.getByRole("columnheader", { name: "Column 200" }).element()),
  );
  expect(document.querySelectorAll("[data-row] [role=cell]").length).toBeLessThan(100);
});

it("leaves text selected that is scrolled out of view, and draws it no longer once it is not", async () => {
  await renderTable({
    data: Array.from({ length: 1_000 }, (_, index) => ({ name: `pod-${index}` })),
  });
  const table = page.getByRole("table").element();
  const selection = getSelection();
  // Finds drawn rows only, so the row has to be in view or held when this is called.
  const text = (index: number) => page.getByText(`pod-${index}`, { exact: true }).element();
  selection?.setBaseAndExtent(text(1), 0, text(2), 1);
  // Measured from the table, so that its own place on the page doesn't matter.
  const getTop = () => text(500).getBoundingClientRect().top - table.getBoundingClientRect().top;

  table.scrollTop = 36 * 500;
  await expect.poll(getRows).toContain("pod-500");
  // The selected rows stay in the document, as the browser would lose the selection with them. The
  // rest begins five rows before the view.
  expect(getRows().slice(0, 3)).toEqual(["pod-1", "pod-2", "pod-495"]);
  // The two rows that are kept must not push down those in view.
  expect(getTop()).toBeLessThan(100);
  expect(String(selection)).toMatch(/pod-1.*pod-2/s);

  // As by a click with the Shift key. All rows in between would hold up the page.
  selection?.extend(text(500), 1);
  table.scrollTop = 36 * 510;
  await expect.poll(getRows).toContain("pod-520");
  // The selection now spans 500 places, from 1 to 500. That is above the limit of 300, so
  // `findSelectedRows` gives none to keep.
  expect(getRows().length).toBeLessThan(100);

  selection?.empty();
  table.scrollTop = 36 * 600;
  await expect.poll(getRows).toContain("pod-600");
  // With nothing selected, no row is held outside the view any more.
  expect(getRows()).not.toContain("pod-1");
});

it("stays where it is scrolled to when something gets the focus that is always in view", async () => {
  const Menu = () => <button type="button">⋮</button>;
  const menu = { id: "menu", header: Menu, renderValue: Menu, size: 40 };
  await renderTable({
    columns: [
      columns[0],
      { id: "wide", renderValue: () => "", size: 900 },
      { ...menu, meta: { takeOverControl: true } },
    ] as never,
    data: Array.from({ length: 100 }, (_, index) => ({ name: `pod-${index}` })),
  });
  const body = document.querySelector(".DataTableBody") as HTMLElement;
  // The column of 900px makes the table wider than its box, so it can be scrolled sideways as
  // well.
  body.scrollTo(100, 10);

  // Button 0 is in the head and button 3 in the third row, so both kinds of place are covered.
  for (const index of [0, 3]) {
    const button = page.getByRole("button", { name: "⋮" }).nth(index);
    (button.element() as HTMLElement).focus();
    await expect.element(button).toHaveFocus();
    // The browser scrolls to what gets the focus unless it counts as in view. The negative scroll
    // margins in the stylesheet see to that for sticky cells.
    expect([body.scrollLeft, body.scrollTop]).toEqual([100, 10]);
  }
});
