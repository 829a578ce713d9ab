/*
 * Turns the last points, nodes and pods of a cluster into three pies, for CPU, memory and pods,
 * each with a legend. The figures are worked out once per set of inputs and shaped into a common
 * pie description, from which a smaller component derives both the chart data and the legend. A
 * missing figure takes two ways: unmeasured usage loses its ring, while requests and limits keep
 * an empty one and are called still loading.
 */
import { observer } from "mobx-react";
import { type ComponentProps, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { bytesToUnits, formatCores } from "#core/utilities/texts/quantities.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import type { ChartData } from "#ui/components/charts/chart.tsx";
import { OstrelChartLegend } from "#ui/components/charts/chart-legend.tsx";
import { PieChart } from "#ui/components/charts/pie-chart.tsx";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div } from "#ui/elements/elements.ts";
import type { LastPoints } from "./cluster-metrics.ts";
import { getUsageFigures, hasUsage } from "./usage-figures.ts";

/** Rings of what is taken of what there is, and entries for the legend. */
type Pie = {
  /**
   * Also the React key of the pie, so no two pies may share one.
   */
  readonly title: string;
  readonly rings: readonly (readonly [
    label: string,
    /** Nothing while it is still loading. */
    taken: number | undefined,
    outOf: number,
    color: string,
  ])[];
  /**
   * Shown in the legend only, in the colour of the part of a ring that is not taken.
   */
  readonly totals: readonly (readonly [label: string, total: number])[];
  readonly format: (value: number) => string;
  /**
   * Left out for pods, which have no limits to compare.
   */
  readonly isOvercommitted?: boolean;
};

/** As in the charts. */
const usageColors = { cpu: "#3d90ce", memory: "#c93dce" };
const colors = { requests: "#30b24d", limits: "#e8833a" };

/**
 * An empty list spreads to nothing, so neither the chart nor the legend mentions usage that nobody
 * measures. A measured 0 still gets its ring.
 */
const getUsageRing = (usage: number | undefined, outOf: number, color: string): Pie["rings"] =>
  usage === undefined ? [] : [["Usage", usage, outOf, color]];

/**
 * Each ring has two slices, what is taken and what is left. 1 of 4 gives [1, 3]. 6 of 4 gives [6,
 * 0], a full ring, where a plain difference would give a slice of -2. A figure that is still
 * loading counts as 0 and leaves the whole ring in the rest colour.
 */
const toChartData = ({ rings }: Pie, restColor: string): ChartData => ({
  datasets: rings.map(([label, taken = 0, outOf, color]) => ({
    label,
    data: [taken, Math.max(outOf - taken, 0)],
    backgroundColor: [color, restColor],
    tooltipLabels: [(share) => `${label}: ${share}`, (share) => `Available: ${share}`],
  })),
});

const UsagePie = ({ pie, restColor }: { readonly pie: Pie; readonly restColor: string }) => {
  const { title, rings, totals, format, isOvercommitted } = pie;
  // Holds as long as the pie is the same object, which the memo in UsagePies sees to. A pie built
  // anew on each render would give the chart new data each time.
  const data = useMemo(() => toChartData(pie, restColor), [pie, restColor]);
  // The missing value is kept here, unlike in the chart data, so that the legend can tell "still
  // loading" from a true 0.
  const entries = [
    ...rings.map(([label, taken, , color]) => ({ label, value: taken, color })),
    ...totals.map(([label, value]) => ({ label, value, color: restColor })),
  ];

  return (
    <Div
      $flex={{ direction: "vertical", horizontalAlign: "center", gap: "s" }}
      $padding={{ horizontal: "m" }}
    >
      <Heading.Subsection>{title}</Heading.Subsection>
      <Div $relative style={{ width: 100, height: 100 }}>
        <PieChart data={data} />
      </Div>
      <OstrelChartLegend
        $font={{ size: "xs" }}
        data={{
          labels: entries.map(
            ({ label, value }) =>
              `${label}: ${value === undefined ? "still loading" : format(value)}`,
          ),
          datasets: [],
        }}
        legendColors={entries.map(({ color }) => color)}
      />
      {isOvercommitted && (
        <Div $flex={{ verticalAlign: "center", gap: "xxs" }} $color="warning">
          <WarningIcon $size="m" />
          Limits exceed what is allocatable
        </Div>
      )}
    </Div>
  );
};

/** How much of a cluster, or of some of its nodes, is taken. */
export const UsagePies = observer(
  ({
    lastPoints,
    nodes,
    pods,
    ...props
  }: ComponentProps<typeof Div> & {
    readonly lastPoints: LastPoints;
    readonly nodes: readonly Node[];
    /**
     * Undefined until all are loaded; an empty array would instead count as a cluster without pods
     * and show sums of 0.
     */
    readonly pods: readonly Pod[] | undefined;
  }) => {
    const restColor = useInject(activeThemeInjectionToken).get().colors.pieChartDefaultColor;

    // Going through thousands of pods is not repeated when only the theme changes. The inputs are
    // compared by reference, so a changed list must arrive as a new array.
    const pies = useMemo((): readonly Pie[] => {
      const { cpu, memory, pods: podFigures } = getUsageFigures(lastPoints, nodes, pods);

      // Usage is set against capacity, requests and limits against what is allocatable. With 4
      // cores, 3.5 of them allocatable, a usage of 1 gives [1, 3], requests of 1.5 give [1.5, 2]
      // and limits of 5 give [5, 0] along with the warning, as 5 > 3.5. Limits that are not known
      // yet count as 0 and raise no warning.
      const toPie = (
        title: string,
        usageColor: string,
        format: Pie["format"],
        figures: typeof cpu,
      ): Pie => ({
        title,
        format,
        rings: [
          ...getUsageRing(figures.usage, figures.capacity, usageColor),
          ["Requests", figures.requests, figures.allocatable, colors.requests],
          ["Limits", figures.limits, figures.allocatable, colors.limits],
        ],
        totals: [
          ["Allocatable Capacity", figures.allocatable],
          ["Capacity", figures.capacity],
        ],
        isOvercommitted: (figures.limits ?? 0) > figures.allocatable,
      });

      return [
        toPie("CPU", usageColors.cpu, formatCores, cpu),
        toPie("Memory", usageColors.memory, bytesToUnits, memory),
        {
          title: "Pods",
          format: String,
          rings: getUsageRing(podFigures.usage, podFigures.allocatable, colors.requests),
          totals: [
            ["Allocatable Capacity", podFigures.allocatable],
            ["Capacity", podFigures.capacity],
          ],
        },
      ];
    }, [lastPoints, nodes, pods]);

    // Sums from the pods alone don't bring up the pies: at least one of usage and requests of CPU
    // or memory has to be measured. This stands after the hooks, which must run on every render.
    return hasUsage(lastPoints) ? (
      <Div $flex={{ horizontalAlign: "space-around" }} {...props}>
        {pies.map((pie, index) => (
          <Div
            key={pie.title}
            $flexChild
            {...(index > 0 && { $border: { left: { width: "xxs", color: "grey60" } } })}
          >
            <UsagePie pie={pie} restColor={restColor} />
          </Div>
        ))}
      </Div>
    ) : null;
  },
);
