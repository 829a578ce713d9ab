/*
 * Defines the lists and details of analysis templates, cluster analysis templates and analysis
 * runs. Both kinds of template share one set of columns and one details layout. Runs have columns
 * of their own, but reuse the arguments row and the metrics section of the templates, next to a
 * table of results. A change to those shared parts therefore shows in all three kinds.
 */
import {
  type AnalysisArgument,
  type AnalysisMetric,
  type AnalysisRun,
  type AnalysisTemplate,
  analysisRunsKindBunch,
  analysisTemplatesKindBunch,
  clusterAnalysisTemplatesKindBunch,
  describeArgumentValue,
  getMetricProvider,
} from "#kube/kinds/argo/analyses.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge, toLines, toLink } from "#resources/details/page/values.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn, type KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { argoApiVersion, toStatus } from "./values.tsx";

/**
 * Metrics and Providers walk the same metrics in the same order, so the entries of the two columns
 * correspond.
 */
const analysisTemplateColumns: readonly KindColumn<AnalysisTemplate>[] = [
  ["Metrics", 200, (template) => template.getMetrics().map(({ name }) => name)],
  ["Providers", 150, (template) => template.getMetrics().map(getMetricProvider)],
  ["Arguments", 200, (template) => template.getArgs().map(({ name }) => name)],
];

export const analysisTemplatesBunch = getKindView(analysisTemplatesKindBunch, {
  columns: analysisTemplateColumns,
});

export const clusterAnalysisTemplatesBunch = getKindView(clusterAnalysisTemplatesKindBunch, {
  columns: analysisTemplateColumns,
});

/**
 * Describes what a metric is set up to measure. What was measured stands in the result columns
 * further down.
 */
const metricColumns: readonly DetailItemColumn<AnalysisMetric>[] = [
  { id: "name", header: "Name", size: 140, renderValue: ({ name }) => name },
  { id: "provider", header: "Provider", size: 110, renderValue: getMetricProvider },
  { id: "interval", header: "Interval", size: 80, renderValue: ({ interval }) => interval },
  {
    id: "condition",
    header: "Succeeds If",
    renderValue: ({ successCondition }) => successCondition,
  },
];

/**
 * Rows are identified by metric name, so names have to be unique within one object.
 */
const Metrics = ({ object }: DetailsProps<AnalysisTemplate>) => (
  <DetailItemTable
    items={object.getMetrics()}
    columns={metricColumns}
    getRowId={({ name }) => name}
    primaryColumnId="condition"
  />
);

/**
 * An argument with a describable value reads "name: value". One without reads "name: given by who
 * uses it", since a template may leave values to its user.
 */
const formatArgument = (argument: AnalysisArgument) =>
  `${argument.name}: ${describeArgumentValue(argument) ?? "given by who uses it"}`;

const metrics = { title: "Metrics", orderNumber: 10, Component: Metrics };

/**
 * Typed for templates but also used for runs, so it may rely only on what both offer, here
 * getArgs. The const assertion keeps it a pair of title and renderer instead of a plain array.
 */
const argumentsRow = [
  "Arguments",
  ({ object }: DetailsProps<AnalysisTemplate>) => toLines(object.getArgs().map(formatArgument)),
] as const;

const template = { rows: [argumentsRow], sections: [metrics] };

export const analysisTemplateDetails = getKindDetails(analysisTemplatesKindBunch, template);
export const clusterAnalysisTemplateDetails = getKindDetails(
  clusterAnalysisTemplatesKindBunch,
  template,
);

/**
 * Runs are marked as made by the cluster, and Made For names the owner that a run has. It stays
 * empty for a run without one.
 */
export const analysisRunsBunch = getKindView(analysisRunsKindBunch, {
  isMadeByCluster: true,
  columns: [
    getStatusColumn((run) => run.getPhase(), { size: 110 }),
    ["Made For", 150, (run) => run.getOwner()?.name],
    ["Metrics", 160, (run) => run.getMetrics().map(({ name }) => name)],
    getTimeColumn("Started", (run) => run.getStartedAt()),
    ["Message", 240, (run) => run.getMessage()],
  ],
});

/**
 * Taken from the method's return type, so the columns follow any change in the shape of a result.
 */
type MetricResult = ReturnType<AnalysisRun["getMetricResults"]>[number];

const resultColumns: readonly DetailItemColumn<MetricResult>[] = [
  { id: "name", header: "Name", size: 140, renderValue: ({ name }) => name },
  {
    id: "phase",
    header: "Phase",
    size: 110,
    // Sorting needs the plain phase, because the rendered value is a status element.
    getSortValue: ({ phase }) => phase,
    renderValue: ({ phase }) => toStatus(phase),
  },
  {
    id: "counts",
    header: "Measured",
    size: 150,
    // Counts that are absent are taken as zero: a result with three successes and no failed field
    // reads "3 good, 0 bad".
    renderValue: ({ successful = 0, failed = 0 }) => `${successful} good, ${failed} bad`,
  },
  {
    id: "last",
    header: "Last Value",
    // Takes the value of the last measurement in the list. If there are no measurements, or the
    // last has no value, the result's message stands in.
    renderValue: ({ measurements, message }) => measurements?.at(-1)?.value ?? message,
  },
];

/**
 * A run may have no results yet, in which case a short note replaces the empty table.
 */
const Results = ({ object }: DetailsProps<AnalysisRun>) => {
  const results = object.getMetricResults();

  return results.length === 0 ? (
    <NoItemsDetailItem>No results</NoItemsDetailItem>
  ) : (
    <DetailItemTable
      items={results}
      columns={resultColumns}
      getRowId={({ name }) => name}
      primaryColumnId="last"
    />
  );
};

export const analysisRunDetails = getKindDetails(analysisRunsKindBunch, {
  firstRows: [
    ["Phase", ({ object }) => toStatus(object.getPhase())],
    ["Message", ({ object }) => object.getMessage()],
  ],
  rows: [
    [
      "Made For",
      ({ object, ...tab }) => {
        // A run without an owner gives an empty kind and an undefined name, so the destructuring
        // doesn't fail and toLink gets to handle the gap.
        const { kind = "", name } = object.getOwner() ?? {};

        // The owner is looked for in the run's own namespace and under the Argo API version, as
        // only its kind and name are taken from the reference.
        return toLink(argoApiVersion, kind, name, tab, object.getNs());
      },
    ],
    ["Revision", ({ object }) => object.getRevision()],
    argumentsRow,
    ["Started", ({ object }) => toAge(object.getStartedAt())],
    ["Completed", ({ object }) => toAge(object.getCompletedAt())],
  ],
  sections: [{ title: "Results", orderNumber: 5, Component: Results }, metrics],
});
