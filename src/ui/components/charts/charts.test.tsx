/*
 * Renders charts in a real browser and checks what Chart.js made of them, rather than pixels. The
 * chart is looked up by its canvas, through the library's own registry. Since the library loads on
 * demand and charts are updated in effects, the tests poll for a state before they compare
 * anything with it.
 */
import { Chart } from "chart.js";
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { BarChart } from "./bar-chart.tsx";
import { cpuOptions, memoryOptions } from "./bar-options.ts";
import type { AnyChartOptions, ChartData } from "./chart.tsx";
import { OstrelChartLegend } from "./chart-legend.tsx";
import { chartFeature } from "./feature.ts";
import { PieChart } from "./pie-chart.tsx";

const noon = Date.UTC(2027, 0, 1, 12);
const minute = 60_000;

/**
 * Points are one minute apart, starting at noon UTC. Without values the series is empty, which
 * `BarChart` leaves out.
 */
const getSeries = (label: string, ...values: readonly (string | number)[]) => ({
  label,
  borderColor: "#3d90ce",
  data: values.map((y, index) => ({ x: noon + index * minute, y })),
});

/** What the library draws now. */
const waitForChart = async () => {
  // The canvas is there before the library is loaded, so at first it has no chart.
  await expect.poll(() => Chart.getChart(getCanvas())).toBeDefined();

  return Chart.getChart(getCanvas()) as Chart;
};

const getCanvas = () => document.querySelector("canvas") as HTMLCanvasElement;

/**
 * The charts don't keep a ratio of their own but fill their parent, which therefore needs a fixed
 * size.
 */
const boxed = (content: React.ReactNode) => (
  <div style={{ position: "relative", width: 600, height: 180 }}>{content}</div>
);

it("draws series over time, and tells of what is under the pointer", async () => {
  await renderElements(
    boxed(
      <BarChart
        data={{ datasets: [getSeries("CPU Usage", "0.1", "0.25", 0), getSeries("Nothing")] }}
        options={cpuOptions}
      />,
    ),
    chartFeature,
  );
  const chart = await waitForChart();
  expect(chart.data.datasets.map(({ label }) => label)).toEqual(["CPU Usage"]);

  // The middle of the second bar, whose value is the text "0.25". The tooltip writes it as a
  // number with three decimals.
  const x = chart.scales.x?.getPixelForValue(noon + minute) ?? 0;
  await userEvent.hover(page.elementLocator(getCanvas()), { position: { x, y: 20 } });

  await expect
    .poll(() => chart.tooltip?.body?.flatMap(({ lines }) => lines))
    .toEqual(["CPU Usage: 0.250"]);
  expect(chart.tooltip?.title[0]).toContain("12:01:00");
});

it("keeps the scale while new data is smaller, but for what can't be compared", async () => {
  // Not deep, so that the data stays plain objects and only its replacement is observed.
  const data = observable.box<ChartData>(
    { datasets: [getSeries("Memory", 2 ** 27)] },
    { deep: false },
  );
  // Only the data changes between the steps, so the same chart stays mounted. The highest value is
  // remembered for each chart, and a new one would start afresh.
  const Memory = observer(() => <BarChart data={data.get()} options={memoryOptions} />);
  await renderElements(boxed(<Memory />), chartFeature);
  const chart = await waitForChart();
  const getMax = () => chart.scales.y?.max;
  const highest = getMax();
  // The top of the scale, divided by 5 and rounded up to a power of two, gives steps of 32 MiB,
  // the fourth of which is 128 MiB.
  expect(chart.scales.y?.ticks.map(({ label }) => label)).toContain("128.0MiB");

  runInAction(() => data.set({ datasets: [getSeries("Memory", 2 ** 26)] }));
  // The new data must have arrived first, or an unchanged scale would prove nothing.
  await expect.poll(() => chart.data.datasets[0]?.data[0]).toMatchObject({ y: 2 ** 26 });
  // Half of the highest value is within the factor of 5 that `HighestMaxPlugin` allows by default.
  expect(getMax()).toBe(highest);

  // This is 128 times less than the highest value, so the scale follows the data again.
  runInAction(() => data.set({ datasets: [getSeries("Memory", 2 ** 20)] }));
  await expect.poll(getMax).toBeLessThan(2 ** 21);
});

it("shows shares of a whole, and lets go of a chart that is gone", async () => {
  const getPie = (...values: readonly number[]) => ({
    labels: ["Running", "Failed", "Pending"],
    datasets: [{ label: "Pods", data: values, backgroundColor: ["green", "red", "orange"] }],
  });
  const rendered = await renderElements(
    <>
      {boxed(<PieChart data={getPie(1, 1, 2)} />)}
      <OstrelChartLegend data={getPie()} legendColors={["#00ff00"]} />
    </>,
    chartFeature,
  );
  const chart = await waitForChart();
  const getLabel = (chart.options as AnyChartOptions).plugins?.tooltip?.callbacks?.label as (
    slice: object,
  ) => string;

  // 2 of 4 is 50%. In the next line the sum is 0, and 0 / 0 is written as "N/A".
  expect(getLabel({ dataset: getPie(1, 1, 2).datasets[0], dataIndex: 2 })).toBe("Pods: 50%");
  expect(getLabel({ dataset: getPie(0, 0, 0).datasets[0], dataIndex: 0 })).toBe("Pods: N/A");
  await expect.element(page.getByText("Pending")).toBeVisible();

  // Kept from before unmounting, after which the document can't be asked for it.
  const canvas = getCanvas();
  await rendered.unmount();
  expect(Chart.getChart(canvas)).toBeUndefined();
});
