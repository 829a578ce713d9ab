/*
 * Draws the cost trend as stacked bars, one segment per namespace in each bucket of time. The
 * trend is first split into segments, each with a label, a colour and the names it sums up; these
 * then become the datasets that the chart and its legend share.
 */
import { sumBy } from "es-toolkit";
import { useMemo } from "react";
import { BarChart } from "#ui/components/charts/bar-chart.tsx";
import { getTooltipLabel } from "#ui/components/charts/bar-options.ts";
import type { AnyChartOptions } from "#ui/components/charts/chart.tsx";
import { OstrelChartLegend } from "#ui/components/charts/chart-legend.tsx";
import { Div } from "#ui/elements/elements.ts";
import { type CostTrend, idleNamespaceName } from "../contracts.ts";
import { formatMoney } from "../formats.ts";

/**
 * The number of colours is also the number of namespaces shown apart.
 */
const colors = [
  "#3d90ce",
  "#c93dce",
  "#30b24d",
  "#ffc63d",
  "#64c5d6",
  "#ff963d",
  "#8f6ed5",
  "#46cd9e",
];
const otherColor = "#7f8a96";
const idleColor = "#5c6168";

const options: AnyChartOptions = {
  scales: {
    y: { stacked: true, ticks: { callback: (value) => formatMoney(Number(value)) } },
  },
  plugins: { tooltip: { callbacks: { label: getTooltipLabel(formatMoney) } } },
};

/** Apart are the costliest, as far as there are colours that can be told apart. */
const getSegments = ({ buckets }: CostTrend) => {
  // Gathered over all buckets, since a namespace may appear in only some of them.
  const names = new Set(buckets.flatMap(({ costByNamespace }) => Object.keys(costByNamespace)));
  // Taken out before sorting, so that idle capacity never uses up a colour or ends up among the
  // others.
  const hasIdle = names.delete(idleNamespaceName);

  // Sorted by the sum over the whole trend, highest first; a bucket without the namespace adds 0.
  const sorted = [...names].toSorted(
    (one, other) =>
      sumBy(buckets, ({ costByNamespace }) => costByNamespace[other] ?? 0) -
      sumBy(buckets, ({ costByNamespace }) => costByNamespace[one] ?? 0),
  );
  // With eleven namespaces, eight stand apart and three are summed up here.
  const others = sorted.slice(colors.length);

  return [
    ...sorted
      .slice(0, colors.length)
      .map((name, index) => ({ label: name, names: [name], color: colors[index] ?? otherColor })),
    ...(others.length > 0 ? [{ label: "Others", names: others, color: otherColor }] : []),
    ...(hasIdle ? [{ label: "Idle capacity", names: [idleNamespaceName], color: idleColor }] : []),
  ];
};

/** How the costs have developed, by namespace. */
export const CostChart = ({ trend }: { readonly trend: CostTrend }) => {
  // Rebuilt only when the trend changes, not on each render.
  const data = useMemo(
    () => ({
      datasets: getSegments(trend).map(({ label, names, color }) => ({
        label,
        borderColor: color,
        backgroundColor: color,
        data: trend.buckets.map(({ startedAt, costByNamespace }) => ({
          x: startedAt,
          y: sumBy(names, (name) => costByNamespace[name] ?? 0),
        })),
      })),
    }),
    [trend],
  );

  return (
    <Div $flex={{ direction: "vertical", gap: "xs" }} $flexChild="fixed">
      <Div $relative $style={{ height: 180 }}>
        <BarChart data={data} options={options} />
      </Div>
      <OstrelChartLegend
        $flex={{ wrap: true, gap: "m", horizontalAlign: "center" }}
        $font={{ size: "xs" }}
        data={data}
      />
    </Div>
  );
};
