import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import { bytesToUnits, formatCores } from "#core/utilities/texts/quantities.ts";
import type { Theme } from "#settings/themes/contracts.ts";
import type { AnyChartOptions } from "./chart.tsx";

/** The fill of a bar, given the colour of its series in hexadecimal digits. */
export const getBarColor = (color: string): string => `${color.slice(0, 7)}33`;

const fontSize = 11;

/** The options that bar charts of time series have in common. */
export const getBarOptions = ({
  theme,
  datasetColors,
}: {
  readonly timeRange: number;
  readonly theme: Theme;
  readonly datasetColors: readonly (string | undefined)[];
}): AnyChartOptions => {
  const { textColorPrimary, borderFaintColor, chartStripesColor } = theme.colors;

  return {
    maintainAspectRatio: false,
    responsive: true,
    animation: { duration: 0 },
    interaction: { mode: "index", intersect: false },
    // Series of one time stand in the same place, with a line where each ends.
    datasets: {
      bar: {
        grouped: false,
        borderWidth: { top: 2 },
        barPercentage: 1,
        categoryPercentage: 0.9,
      },
    },
    scales: {
      x: {
        type: "time",
        grid: { display: false },
        stacked: true,
        bounds: "ticks",
        ticks: {
          source: "auto",
          backdropColor: "white",
          color: textColorPrimary,
          font: { size: fontSize },
          minRotation: 0,
          maxRotation: 0,
          padding: 0,
          autoSkip: true,
          // The first and the last label stand nearer to their neighbours.
          autoSkipPadding: 24,
          align: "inner",
          includeBounds: true,
          maxTicksLimit: 10,
        },
        time: {
          minUnit: "second",
          displayFormats: { second: "HH:mm:ss", minute: "HH:mm", hour: "HH:mm", day: "MMM D" },
          parser: (value: unknown) => Number.parseInt(String(value), 10),
        },
      },
      y: {
        position: "right",
        min: 0,
        grid: { color: borderFaintColor, tickLength: 0 },
        ticks: {
          maxTicksLimit: 6,
          color: textColorPrimary,
          font: { size: fontSize },
          padding: 8,
        },
      },
    },
    plugins: {
      background: { color: chartStripesColor },
      legend: { display: false },
      tooltip: {
        mode: "index",
        position: "nearest",
        // Nothing is told of what was not measured, which is filled up with 0.
        filter: ({ raw }) => (raw as { readonly y?: unknown }).y !== 0,
        callbacks: {
          title: ([first]) => formatLocalDate(new Date(first?.label ?? "")),
          labelColor: ({ datasetIndex }) => ({
            borderColor: "darkgray",
            backgroundColor: datasetColors[datasetIndex] ?? "gray",
          }),
        },
      },
    },
  };
};

type Item = { readonly dataset: { readonly label?: string | undefined }; readonly raw: unknown };

/** Writes the value that the pointer is on: "CPU Usage: 0.250" */
export const getTooltipLabel =
  (format: (value: number) => string) =>
  ({ dataset: { label }, raw }: Item): string => {
    const value = Number((raw as { readonly y?: unknown } | undefined)?.y);

    return label === undefined || Number.isNaN(value) ? "<unknown>" : `${label}: ${format(value)}`;
  };

const formatBytesExactly = (bytes: number) => bytesToUnits(Math.trunc(bytes), { precision: 3 });

/** The options for series of cores. */
export const cpuOptions: AnyChartOptions = {
  scales: { y: { ticks: { callback: (value) => formatCores(Number(value)) } } },
  plugins: {
    legend: { display: false },
    tooltip: { callbacks: { label: getTooltipLabel(formatCores) } },
  },
};

/** The options for series of bytes. */
export const memoryOptions: AnyChartOptions = {
  scales: {
    x: { type: "time", time: { unit: "minute" } },
    y: {
      afterBuildTicks: (scale) => {
        scale.ticks = getBinaryTicks(scale.max);
      },
      ticks: { callback: (value) => bytesToUnits(Math.trunc(Number(value))) },
    },
  },
  plugins: { tooltip: { callbacks: { label: getTooltipLabel(formatBytesExactly) } } },
};

/** The options for series of numbers of things. */
export const countOptions: AnyChartOptions = {
  scales: { y: { ticks: { precision: 0 } } },
  plugins: { tooltip: { callbacks: { label: getTooltipLabel(String) } } },
};

const formatSeconds = (seconds: number) => `${Number(seconds.toPrecision(3))}s`;

/** The options for series of seconds. */
export const durationOptions: AnyChartOptions = {
  scales: { y: { ticks: { callback: (value) => formatSeconds(Number(value)) } } },
  plugins: { tooltip: { callbacks: { label: getTooltipLabel(formatSeconds) } } },
};

const mostTicks = 6;

/** Sizes that are round in units of 1024. */
const getBinaryTicks = (max: number) => {
  const step = 2 ** Math.ceil(Math.log2(Math.max(max, 1) / (mostTicks - 1)));

  return Array.from({ length: Math.floor(max / step) + 1 }, (_, index) => ({
    value: index * step,
  }));
};
