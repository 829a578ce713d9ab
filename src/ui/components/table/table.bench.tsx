/*
 * Measures how long a large table takes to scroll, resize, sort and take in changed rows, in a
 * real browser. One table is drawn once and all the measurements run on it in turn, so each starts
 * from the state that the one before has left. `draw` wraps each action so that the work of React
 * and the layout fall into the measured time.
 */
import { range } from "es-toolkit";
import { useState } from "react";
import { flushSync } from "react-dom";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { tableId } from "./contracts.ts";
import { tableFeature } from "./feature.ts";
import { Table } from "./table.tsx";
import { getInitialTableState, useOnStateChangeFor } from "./table-state.ts";

type Pod = { readonly name: string; readonly cpu: number };

const columns = [
  {
    id: "name",
    header: "Name",
    renderValue: ({ name }: Pod) => name,
    accessorFn: ({ name }: Pod) => name,
  },
  {
    id: "cpu",
    header: "CPU",
    renderValue: ({ cpu }: Pod) => cpu.toFixed(3),
    accessorFn: ({ cpu }: Pod) => cpu,
  },
  ...range(13).map((index) => ({
    id: `label-${index}`,
    header: `Label ${index}`,
    renderValue: ({ name }: Pod) => `${name.length} ${index}`,
    size: 80,
  })),
];

/**
 * Names must differ, since they serve as row ids. 7,919 shares no factor with 10,000, so the
 * remainders don't repeat: 0, 7919, 5838 and so on, which also leaves them unsorted. The values of
 * `cpu` do repeat, after 997 rows.
 */
const pods: readonly Pod[] = range(10_000).map((index) => ({
  name: `web-${(index * 7_919) % 10_000}-7c9f8d5b6`,
  cpu: (index * 31) % 997,
}));

/**
 * Set anew whenever `Pods` renders, so that a call from outside works on the latest data.
 */
let change = () => {};

const Pods = () => {
  const [state, setState] = useState(getInitialTableState);
  const [data, setData] = useState(pods);
  // Replaces each hundredth row, 100 in all. The others stay the same objects, so a table can tell
  // that they are unchanged.
  change = () =>
    setData(data.map((pod, index) => (index % 100 === 0 ? { ...pod, cpu: pod.cpu + 1 } : pod)));

  return (
    <Div $flex={{ direction: "vertical" }} style={{ width: 1_600, height: 900 }}>
      <Table
        id={tableId("pods")}
        columns={columns}
        data={data}
        getRowId={({ name }) => name}
        state={state}
        onStateChange={useOnStateChangeFor(state, setState)}
      />
    </Div>
  );
};

test("a table of 10,000 rows and 15 columns, to be drawn 60 times a second", async ({ bench }) => {
  await renderElements(<Pods />, tableFeature);
  await expect.poll(() => document.querySelector("[data-row]")).toBeTruthy();
  const table = page.getByRole("table").element() as HTMLElement;

  /** With the layout of the page, which is part of what a user waits for. */
  const draw = (act: () => void) => {
    // Without `flushSync`, React could render after the measurement has ended. Reading the box
    // then forces the layout.
    flushSync(act);
    table.getBoundingClientRect();
  };
  const sortBy = (header: string) => (page.getByText(header).element() as HTMLElement).click();

  await bench("scroll by three rows", () =>
    draw(() => {
      // 108px are three rows of 36px. The remainder leads back to the top before the end of the
      // 360,000px is reached.
      table.scrollTop = (table.scrollTop + 108) % 300_000;
      // The browser sends its own scroll event later, outside the measured time.
      table.dispatchEvent(new Event("scroll"));
    }),
  ).run();
  await bench("make a column wider", () =>
    // As a drag of its edge does.
    draw(() => table.style.setProperty("--table-width", `${1_600 + (performance.now() % 100)}px`)),
  ).run();
  await bench("sort by numbers", () => draw(() => sortBy("CPU"))).run();
  await bench("sort by texts", () => draw(() => sortBy("Name"))).run();

  // Clicks go through both directions and then to no sorting, so where the runs above ended
  // depends on their number. The next measurement needs a sorted table.
  while (!document.querySelector("[aria-sort]")) {
    draw(() => sortBy("CPU"));
  }

  await bench("take 100 changed rows into their order", () => draw(change)).run();
});
