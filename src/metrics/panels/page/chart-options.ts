import { toMerged } from "es-toolkit";
import type { Theme } from "#settings/themes/contracts.ts";
import {
  countOptions,
  cpuOptions,
  durationOptions,
  memoryOptions,
} from "#ui/components/charts/bar-options.ts";
import type { AnyChartOptions } from "#ui/components/charts/chart.tsx";
import type { ChartEvent } from "./chart-events.ts";

/** In milliseconds since the epoch. */
export type ZoomedRange = { readonly min: number; readonly max: number };

/** Over a longer time, an hour without its day tells nothing. In milliseconds. */
const longestWithHours = 2 * 24 * 60 * 60_000;

/** By the name of the set. The others are about bytes. */
const optionsOfSets: Readonly<Record<string, AnyChartOptions>> = {
  CPU: cpuOptions,
  Pods: countOptions,
  Duration: durationOptions,
};

const toAnnotation = ({ time, text, isWarning }: ChartEvent, { colors }: Theme) => {
  const color = isWarning ? colors.colorWarning : colors.colorInfo;

  return {
    type: "line" as const,
    scaleID: "x",
    value: time,
    borderColor: color,
    borderWidth: 1,
    borderDash: [3, 3],
    hitTolerance: 4,
    label: {
      display: false,
      content: text,
      position: "start" as const,
      backgroundColor: colors.contentColor,
      color: colors.textColorPrimary,
      font: { size: 11, weight: "normal" as const },
    },
  };
};

/** The options that the charts of a panel have besides the looks of all bar charts. */
export const getChartOptions = ({
  tab,
  timeRange,
  now,
  events,
  zoom,
  onZoom,
  theme,
}: {
  readonly tab: string;
  readonly timeRange: number;
  readonly now: number;
  readonly events: readonly ChartEvent[];
  readonly zoom: ZoomedRange | undefined;
  readonly onZoom: (zoom: ZoomedRange) => void;
  readonly theme: Theme;
}): AnyChartOptions => {
  const start = now - timeRange * 1_000;
  const shown = zoom ?? { min: start, max: now };

  return toMerged(optionsOfSets[tab] ?? memoryOptions, {
    scales: {
      x: {
        ...shown,
        ...(shown.max - shown.min > longestWithHours
          ? // An offset would be half a day wide then.
            { time: { unit: "day" }, offset: false }
          : { time: { unit: false } }),
      },
    },
    plugins: {
      annotation: {
        annotations: events
          .filter(({ time }) => time >= start && time <= now)
          .map((event) => toAnnotation(event, theme)),
      },
      zoom: {
        zoom: {
          drag: { enabled: true, backgroundColor: theme.colors.chartLiveBarBackground },
          mode: "x",
          onZoomComplete: ({ chart }) => {
            const { min = start, max = now } = chart.scales.x ?? {};
            onZoom({ min, max });
          },
        },
      },
    },
  } satisfies AnyChartOptions) as AnyChartOptions;
};
