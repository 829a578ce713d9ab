/*
 * Renders a real bar chart with the options under test and reads the tick labels back from
 * Chart.js. Over an hour they must be clock times, over a week dates.
 */
import { Chart } from "chart.js";
import { expect, it } from "vitest";
import type { Theme } from "#settings/themes/contracts.ts";
import { BarChart } from "#ui/components/charts/bar-chart.tsx";
import { chartFeature } from "#ui/components/charts/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { getChartOptions } from "./chart-options.ts";

/**
 * Noon on the first of January, so a week back reaches into December and the expected dates may
 * carry either month.
 */
const now = Date.UTC(2027, 0, 1, 12);
const hour = 3_600;

it.each([
  ["CPU", hour, /^\d\d:\d\d$/],
  ["Memory", hour, /^\d\d:\d\d$/],
  ["CPU", 7 * 24 * hour, /^(Dec|Jan) \d+$/],
  ["Memory", 7 * 24 * hour, /^(Dec|Jan) \d+$/],
])("names the times below a chart of %s over %i seconds", async (tab, timeRange, expected) => {
  const options = getChartOptions({
    tab,
    timeRange,
    now,
    events: [],
    zoom: undefined,
    onZoom: () => {},
    theme: { colors: {} } as Theme,
  });
  const data = { datasets: [{ label: tab, data: [{ x: now - 60_000, y: 1 }] }] };

  await renderElements(
    <div style={{ position: "relative", width: 800, height: 180 }}>
      <BarChart data={data} options={options} timeRange={timeRange} />
    </div>,
    chartFeature,
  );
  const getTimes = () =>
    Chart.getChart(document.querySelector("canvas") as HTMLCanvasElement)?.scales.x?.ticks.map(
      ({ label }) => label,
    ) ?? [];

  // The ticks may not be there right after rendering, hence the polling. Asking for more than
  // three also keeps the check below from passing on an empty list.
  await expect.poll(() => getTimes().length).toBeGreaterThan(3);
  expect(getTimes().filter((time) => !expected.test(String(time)))).toEqual([]);
});
