/*
 * Renders the tables in a browser and checks the order and the position of the rows that are
 * really drawn. Clicks on head cells drive the sorting, while new props and the ref of the list
 * drive the scrolling. Results are polled, since drawing follows a click or scroll with a delay.
 */
import { createRef } from "react";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { tableLegacyFeature } from "./feature.ts";
import { FlexLayoutTable } from "./flex-layout-table.tsx";
import { Table, TableHead, TableRow } from "./table.tsx";
import { TableCell } from "./table-cell.tsx";
import { VirtualList, type VirtualListRef } from "./virtual-list.tsx";

/**
 * Rows in the order of the document, without the head, each with the texts of its cells joined.
 */
const getCells = () => [...document.querySelectorAll(".TableRow")].map((row) => row.textContent);

it("sorts its rows by the head cell that is clicked, and draws each of equal items once", async () => {
  // The same object is used for two rows below, so nothing may identify a row by its item alone.
  const web = { host: "web", port: 80 };
  const api = { host: "api", port: 443 };
  await renderElements(
    <Table
      sortable={{ host: ({ host }: typeof web) => host, port: ({ port }: typeof web) => port }}
    >
      <TableHead>
        <TableCell sortBy="host">Host</TableCell>
        <TableCell sortBy="port">Port</TableCell>
      </TableHead>
      <TableRow sortItem={web}>web</TableRow>
      <TableRow sortItem={api}>api</TableRow>
      <TableRow sortItem={web}>web</TableRow>
    </Table>,
    tableLegacyFeature,
    userPreferencesFeature,
  );
  expect(getCells()).toEqual(["web", "api", "web"]);

  // The steps build on each other: a second click on Host reverses it, and a new key starts
  // ascending again. Ports compare as numbers, so 80 comes before 443.
  for (const [header, expected] of [
    ["Host", ["api", "web", "web"]],
    ["Host", ["web", "web", "api"]],
    ["Port", ["web", "web", "api"]],
  ] as const) {
    await userEvent.click(page.getByText(header));
    await expect.poll(getCells).toEqual(expected);
  }
});

it("draws of many rows those in view", async () => {
  await renderElements(
    <Table
      virtual
      virtualHeight={200}
      items={Array.from({ length: 1_000 }, (_, port) => ({ host: `host-${port}` }))}
      getRowId={({ host }) => host}
      getTableRow={({ host }) => <TableRow>{host}</TableRow>}
    />,
    tableLegacyFeature,
    userPreferencesFeature,
  );

  await expect.element(page.getByText("host-0")).toBeVisible();
  // Leaves room for the rows that the list draws beyond the view, ten by default once it is
  // mounted.
  expect(getCells().length).toBeLessThan(30);
});

it("brings rows of any height into view, the selected one and those that it is asked for", async () => {
  const ports = Array.from({ length: 500 }, (_, port) => port);
  const scroller = createRef<HTMLDivElement>();
  const list = createRef<VirtualListRef>();
  const getList = (heightOfFirst: number, selectedItemId?: string) => (
    <VirtualList
      ref={list}
      outerRef={scroller}
      fixedHeight={200}
      items={ports}
      rowHeights={ports.map((port) => (port === 0 ? heightOfFirst : 20))}
      getRow={(port) => <TableRow>{`port ${port}`}</TableRow>}
      getRowId={String}
      selectedItemId={selectedItemId}
    />
  );
  const { rerender } = await renderElements(
    getList(100),
    tableLegacyFeature,
    userPreferencesFeature,
  );
  const getTop = (port: number) => {
    // Exact, as "port 1" would also match "port 10". A row that isn't drawn gives null, and
    // polling goes on.
    const row = page.getByText(`port ${port}`, { exact: true }).query();

    return row && row.getBoundingClientRect().top - (scroller.current?.offsetTop ?? 0);
  };
  await expect.poll(() => getTop(1)).toBe(100);

  // Each step starts from the scroll position of the one before. Row 2 is in view already, so
  // nothing moves. Row 9 starts at 60 + 8 * 20 = 220 and ends at 240, so the list of 200 scrolls
  // by 40 and shows it at 180. Row 300 is further away than one view and is centred: (200 - 20) /
  // 2 = 90. Row 98 lies just above the view that starts at row 100, so it is brought to the top
  // edge.
  for (const [act, port, top] of [
    [() => rerender(getList(60)), 1, 60],
    [() => rerender(getList(60, "2")), 1, 60],
    [() => rerender(getList(60, "9")), 9, 180],
    [() => rerender(getList(60, "300")), 300, 90],
    [() => list.current?.scrollToItem(100, "start"), 100, 0],
    [() => list.current?.scrollToItem(98, "smart"), 98, 0],
  ] as const) {
    await act();
    await expect.poll(() => getTop(port)).toBe(top);
  }
});

it("draws and sorts what is described by its columns", async () => {
  await renderElements(
    <FlexLayoutTable
      data={[
        { host: "web", port: 8080 },
        { host: "api", port: 443 },
      ]}
      columns={[
        { Header: "Host", accessor: "host" },
        { Header: "Port", accessor: "port", Cell: ({ value }) => `:${value}` },
      ]}
    />,
    tableLegacyFeature,
    userPreferencesFeature,
  );
  expect(getCells()).toEqual(["web:8080", "api:443"]);

  // Sorts by what the accessor reads, 443 before 8080, and not by the text that Cell draws.
  await userEvent.click(page.getByText("Port"));
  await expect.poll(getCells).toEqual(["api:443", "web:8080"]);
});
