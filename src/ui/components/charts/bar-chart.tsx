/*
 * Prepares data and options for a bar chart and hands both to `OstrelChart`, which does the
 * drawing. Border colours are adapted to the active theme first, and the adapted ones then go into
 * the options for the tooltip. Both results are memoized, because a new identity of either makes
 * `OstrelChart` update the chart.
 */
import { isEqual, toMerged } from "es-toolkit";
import { observer } from "mobx-react";
import { useMemo, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { barChartBackgroundPlugin } from "./bar-background.ts";
import { getBarColor, getBarOptions } from "./bar-options.ts";
import { type ChartProps, OstrelChart } from "./chart.tsx";
import { getDrawnColor } from "./drawn-colors.ts";

export const defaultPlugins = [barChartBackgroundPlugin];

/** Series over time. Those without any data are left out. */
export const BarChart = observer(
  ({
    data,
    timeRange = 3_600,
    plugins = defaultPlugins,
    options,
    ...props
  }: Omit<ChartProps, "type"> & {
    /** In seconds. */
    readonly timeRange?: number;
  }) => {
    const theme = useInject(activeThemeInjectionToken).get();
    const shown = useMemo(
      () => ({
        ...data,
        datasets: data.datasets
          .filter((dataset) => dataset.data.length > 0)
          .map((dataset) => {
            const color = dataset.borderColor && getDrawnColor(dataset.borderColor, theme);

            // A dataset that keeps its colour also keeps its own fill. In a dark theme "#000000"
            // becomes "#595959", and its fill "#59595933".
            return color === dataset.borderColor || !color
              ? dataset
              : { ...dataset, borderColor: color, backgroundColor: getBarColor(color) };
          }),
      }),
      [data, theme],
    );

    const colors = shown.datasets.map(({ borderColor }) => borderColor);
    const latestColors = useRef(colors);

    // New data brings a new array of colours even if they are equal. Keeping the old array keeps
    // `merged` the same object, so that options aren't built again with each arrival of data.
    // While no series is shown, the last colours stay.
    if (colors.length > 0 && !isEqual(colors, latestColors.current)) {
      latestColors.current = colors;
    }

    const datasetColors = latestColors.current;
    // What the caller gives in `options` wins over the common options, at any depth.
    const merged = useMemo(
      () => toMerged(getBarOptions({ timeRange, theme, datasetColors }), options ?? {}),
      [timeRange, theme, datasetColors, options],
    );

    return <OstrelChart type="bar" data={shown} options={merged} plugins={plugins} {...props} />;
  },
);
