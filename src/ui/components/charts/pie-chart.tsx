/*
 * Draws doughnut charts by merging theme-dependent options with those of the caller and passing
 * them to `OstrelChart`. The options depend on the number of rings but not on the values, so new
 * values alone don't rebuild them. Shares are computed only when a tooltip asks for its label.
 */
import type { TooltipItem } from "chart.js";
import { sum } from "es-toolkit";
import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { activeThemeInjectionToken, type Theme } from "#settings/themes/contracts.ts";
import { type AnyChartOptions, type ChartDataset, type ChartProps, OstrelChart } from "./chart.tsx";

type Slice = Pick<TooltipItem<"doughnut">, "dataIndex"> & { readonly dataset: unknown };

const getLabel = ({ dataset, dataIndex }: Slice): string => {
  const { label, data, tooltipLabels } = dataset as ChartDataset;
  const values = data as readonly number[];
  // Each share is of its own ring, and rounded by itself, so the shares of a ring may not add up
  // to 100.
  const share = Math.round(((values[dataIndex] ?? 0) / sum(values)) * 100);
  const text = Number.isNaN(share) ? "N/A" : `${share}%`;

  // A slice's own text replaces the whole label, not just the share.
  return tooltipLabels?.[dataIndex]?.(text) ?? `${label}: ${text}`;
};

/**
 * Each ring adds 12% of the radius: one ring leaves a hole of 88%, three leave 64%. No ring counts
 * as one.
 */
export const getPieOptions = (theme: Theme, rings: number): AnyChartOptions =>
  ({
    maintainAspectRatio: false,
    responsive: true,
    borderColor: theme.colors.contentColor,
    cutout: `${100 - 12 * Math.max(rings, 1)}%`,
    elements: { arc: { borderWidth: 1 } },
    plugins: {
      legend: { display: false },
      tooltip: { mode: "nearest", callbacks: { title: () => "", label: getLabel } },
    },
  }) as AnyChartOptions;

/** Shares of a whole, with a ring for each dataset. */
export const PieChart = observer(({ data, options, ...props }: Omit<ChartProps, "type">) => {
  const theme = useInject(activeThemeInjectionToken).get();
  const rings = data.datasets.length;
  // Merged at the top level only: `plugins` from the caller replaces the whole entry here,
  // including the label of the tooltip.
  const merged = useMemo(
    () => ({ ...getPieOptions(theme, rings), ...options }),
    [theme, rings, options],
  );

  return <OstrelChart type="doughnut" data={data} options={merged} {...props} />;
});
