/*
 * Describes what the details of Argo kinds show: applications, application sets, projects,
 * analysis templates and runs, and experiments. Each description pairs a kind bunch with labelled
 * rows and, for some, table sections, and getKindDetails turns the pair into an export. Row
 * functions receive the object together with the tab it is shown in, and pass the rest of those
 * props on to toLink. Small formatters turn missing values into undefined or a default text, so
 * that rows need few checks of their own. Analysis templates, cluster templates and runs share the
 * same arguments row and metrics section.
 */
import type { ReactNode } from "react";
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
import {
  type Application,
  type ApplicationSource,
  applicationSetsKindBunch,
  applicationsKindBunch,
  appProjectsKindBunch,
  type ManagedResource,
} from "#kube/kinds/argo/argo-cd.ts";
import { type Experiment, experimentsKindBunch } from "#kube/kinds/argo/experiment.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge, toLines, toLink } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { formatDestination, isOwnCluster } from "./lists.ts";

/**
 * Links name their target by API version, kind and name. This version serves the links to
 * projects, analysis runs and the owners of analysis runs.
 */
const argoApiVersion = "argoproj.io/v1alpha1";

/**
 * A missing or empty status is handed back as it is, so no status element is made around nothing.
 */
const toStatus = (status: string | undefined): ReactNode =>
  status && <StatusText status={status} />;

/** "https://git.example.com/shop deploy @ main" */
const formatSource = ({ repoURL, path, chart, targetRevision = "HEAD" }: ApplicationSource) =>
  `${[repoURL, chart ?? path].filter(Boolean).join(" ")} @ ${targetRevision}`;

/**
 * The columns are made per call because the name cell needs both the tab and the flag. An
 * application may put its resources into another cluster, where a link within this tab would lead
 * to the wrong place, so the name then stays plain text.
 */
const getResourceColumns = (
  tab: ClusterTab,
  isInThisCluster: boolean,
): readonly DetailItemColumn<ManagedResource>[] => [
  { id: "kind", header: "Kind", size: 130, renderValue: ({ kind }) => kind },
  {
    id: "name",
    header: "Name",
    // Given apart from the cell, since the cell may be a link rather than text.
    getSortValue: ({ name }) => name,
    // An empty namespace becomes undefined, so that a resource without one is not linked as if its
    // namespace were called "".
    renderValue: ({ apiVersion, kind, name, namespace }) =>
      isInThisCluster ? toLink(apiVersion, kind, name, tab, namespace || undefined) : name,
  },
  { id: "namespace", header: "Namespace", size: 120, renderValue: ({ namespace }) => namespace },
  {
    id: "sync",
    header: "Sync",
    size: 100,
    // The cell is an element, so sorting goes by the plain status text.
    getSortValue: ({ syncStatus }) => syncStatus,
    renderValue: ({ syncStatus }) => toStatus(syncStatus),
  },
  {
    id: "health",
    header: "Health",
    size: 100,
    getSortValue: ({ healthStatus }) => healthStatus,
    renderValue: ({ healthStatus }) => toStatus(healthStatus),
  },
];

/** The objects that an application has. */
const ManagedResources = ({ object, ...tab }: DetailsProps<Application>) => {
  // A name alone may occur under several kinds and namespaces, so the row id joins four parts. A
  // missing namespace leaves an empty part: "v1/Namespace//shop".
  const resources = object.getManagedResources();

  return resources.length === 0 ? (
    <NoItemsDetailItem>No resources</NoItemsDetailItem>
  ) : (
    <DetailItemTable
      items={resources}
      columns={getResourceColumns(tab, isOwnCluster(object.getDestination()))}
      getRowId={({ apiVersion, kind, namespace, name }) =>
        [apiVersion, kind, namespace, name].join("/")
      }
      primaryColumnId="name"
    />
  );
};

/**
 * State comes first, then what the application is made from and where it goes. The history is
 * reversed before it is cut, so the ten entries kept are the last ones of the list: of 14 entries,
 * the 14th down to the 5th. An entry without a single revision shows its list of revisions, joined
 * by commas.
 */
export const applicationDetails = getKindDetails(applicationsKindBunch, {
  firstRows: [
    ["Sync", ({ object }) => toStatus(object.getSyncStatus())],
    ["Health", ({ object }) => toStatus(object.getHealthStatus())],
    ["Message", ({ object }) => object.getHealthMessage()],
    [
      "Conditions",
      ({ object }) =>
        toLines(object.getConditions().map(({ type, message }) => `${type}: ${message}`)),
    ],
    [
      "Last Operation",
      ({ object }) => {
        // An application that has had no operation gives an empty object here, so phase is
        // undefined and the row yields nothing instead of failing.
        const { phase, message } = object.getOperationState() ?? {};

        return (
          phase && (
            <>
              <StatusText status={phase} />
              {message && ` — ${message}`}
            </>
          )
        );
      },
    ],
  ],
  rows: [
    [
      "Project",
      ({ object, ...tab }) =>
        toLink(argoApiVersion, "AppProject", object.getProject(), tab, object.getNs()),
    ],
    ["Sources", ({ object }) => toLines(object.getSources().map(formatSource))],
    ["Destination", ({ object }) => formatDestination(object.getDestination())],
    ["Revision", ({ object }) => object.getRevision()],
    [
      "Sync Policy",
      ({ object }) => {
        // Automation counts as on unless enabled is exactly false, so a policy that leaves the
        // field out is automated. With prune set and enabled missing the result is "Automated" and
        // "prune"; with enabled false it is "Manual", whatever the other flags say.
        const { automated } = object.getSyncPolicy() ?? {};

        return automated && automated.enabled !== false
          ? [
              "Automated",
              ...(automated.prune ? ["prune"] : []),
              ...(automated.selfHeal ? ["self-heal"] : []),
            ]
          : "Manual";
      },
    ],
    ["Images", ({ object }) => toLines(object.getSummaryImages())],
    ["Compared", ({ object }) => toAge(object.getReconciledAt())],
    [
      "History",
      ({ object }) =>
        toLines(
          object
            .getHistory()
            .toReversed()
            .slice(0, 10)
            .map(({ id, revision, revisions = [], deployedAt }) => (
              <>
                {id}: {revision ?? revisions.join(", ")}, {toAge(deployedAt)}
              </>
            )),
        ),
    ],
  ],
  sections: [{ title: "Resources", orderNumber: 10, Component: ManagedResources }],
});

/**
 * Unlike an application, a set shows the status of each condition, as "True" or "False" tells
 * whether the named condition holds. Project, source and destination come from the template, not
 * from the applications made of it.
 */
export const applicationSetDetails = getKindDetails(applicationSetsKindBunch, {
  firstRows: [
    [
      "Conditions",
      ({ object }) =>
        toLines(
          object
            .getConditions()
            .map(
              ({ type, status, message }) => `${type}: ${status}${message ? `, ${message}` : ""}`,
            ),
        ),
    ],
  ],
  rows: [
    ["Generators", ({ object }) => object.getGeneratorTypes()],
    ["Go Template", ({ object }) => (object.isGoTemplate() ? "Yes" : "No")],
    [
      "Project",
      ({ object, ...tab }) =>
        toLink(argoApiVersion, "AppProject", object.getTemplateProject(), tab, object.getNs()),
    ],
    [
      "Source",
      ({ object }) => {
        // The check comes first because formatSource takes its argument apart and would throw on
        // undefined. formatDestination needs no such check, as it has a default.
        const source = object.getTemplateSource();

        return source && formatSource(source);
      },
    ],
    ["Destination", ({ object }) => formatDestination(object.getTemplateDestination())],
  ],
});

/**
 * A role without a description shows just its name, as the empty part is filtered out before the
 * colon is put in.
 */
export const appProjectDetails = getKindDetails(appProjectsKindBunch, {
  firstRows: [["Description", ({ object }) => object.getDescription()]],
  rows: [
    ["Sources", ({ object }) => toLines(object.getSourceRepos())],
    ["Destinations", ({ object }) => toLines(object.getDestinations().map(formatDestination))],
    [
      "Roles",
      ({ object }) =>
        toLines(
          object
            .getRoles()
            .map(({ name, description }) => [name, description].filter(Boolean).join(": ")),
        ),
    ],
  ],
});

/**
 * The provider is worked out from the whole metric, so getMetricProvider serves as the renderer
 * itself.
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
 * Rows are identified by metric name, so names have to be unique within one object. Runs show this
 * table too, which means that they must offer getMetrics as templates do.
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
 * An argument without a value of its own is no error in a template. One called "threshold" then
 * reads "threshold: given by who uses it".
 */
const formatArgument = (argument: AnalysisArgument) =>
  `${argument.name}: ${describeArgumentValue(argument) ?? "given by who uses it"}`;

/**
 * Shared by templates and runs, so a change here shows on both.
 */
const metrics = { title: "Metrics", orderNumber: 10, Component: Metrics };

/**
 * The const assertion keeps this a pair of label and renderer; without it the type would widen to
 * an array that mixes the two.
 */
const argumentsRow = [
  "Arguments",
  ({ object }: DetailsProps<AnalysisTemplate>) => toLines(object.getArgs().map(formatArgument)),
] as const;

/**
 * One description for both the namespaced and the cluster-wide kind, which differ here in nothing
 * but their bunch.
 */
const template = { rows: [argumentsRow], sections: [metrics] };

export const analysisTemplateDetails = getKindDetails(analysisTemplatesKindBunch, template);
export const clusterAnalysisTemplateDetails = getKindDetails(
  clusterAnalysisTemplatesKindBunch,
  template,
);

/**
 * Derived from the method, so the columns follow when the shape of its results changes.
 */
type MetricResult = ReturnType<AnalysisRun["getMetricResults"]>[number];

const resultColumns: readonly DetailItemColumn<MetricResult>[] = [
  { id: "name", header: "Name", size: 140, renderValue: ({ name }) => name },
  {
    id: "phase",
    header: "Phase",
    size: 110,
    // Sorts by the phase itself, since the cell holds an element.
    getSortValue: ({ phase }) => phase,
    renderValue: ({ phase }) => toStatus(phase),
  },
  {
    id: "counts",
    header: "Measured",
    size: 150,
    // Counters may be missing, so they start from 0: a result with just 3 successes reads "3 good,
    // 0 bad".
    renderValue: ({ successful = 0, failed = 0 }) => `${successful} good, ${failed} bad`,
  },
  {
    id: "last",
    header: "Last Value",
    // The last measurement in the list counts: values 0.91 and then 0.97 show 0.97. Without a
    // measurement or its value, the message takes the place.
    renderValue: ({ measurements, message }) => measurements?.at(-1)?.value ?? message,
  },
];

/**
 * A run may have no results yet, in which case a note stands in for the table.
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

/**
 * A run shows its results next to the metrics that they were measured by. The arguments row and
 * the metrics section are those of the templates.
 */
export const analysisRunDetails = getKindDetails(analysisRunsKindBunch, {
  firstRows: [
    ["Phase", ({ object }) => toStatus(object.getPhase())],
    ["Message", ({ object }) => object.getMessage()],
  ],
  rows: [
    [
      "Made For",
      ({ object, ...tab }) => {
        // A run without an owner reaches toLink with an empty kind and no name. The link assumes
        // Argo's own API version, as fits an owner such as a Rollout or an Experiment.
        const { kind = "", name } = object.getOwner() ?? {};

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

/**
 * Follows the return type of getTemplates, as MetricResult does for runs.
 */
type ExperimentTemplate = ReturnType<Experiment["getTemplates"]>[number];

const templateColumns: readonly DetailItemColumn<ExperimentTemplate>[] = [
  { id: "name", header: "Name", size: 140, renderValue: ({ name }) => name },
  {
    id: "pods",
    header: "Pods",
    size: 70,
    // Ready pods come before desired ones, so "1/2" still waits for one pod.
    renderValue: ({ readyReplicas, desiredReplicas }) => `${readyReplicas}/${desiredReplicas}`,
  },
  {
    id: "status",
    header: "Status",
    size: 110,
    getSortValue: ({ status }) => status,
    renderValue: ({ status }) => toStatus(status),
  },
  { id: "message", header: "Message", renderValue: ({ message }) => message },
];

/**
 * Template names identify the rows, so they must not repeat within an experiment.
 */
const Templates = ({ object }: DetailsProps<Experiment>) => (
  <DetailItemTable
    items={object.getTemplates()}
    columns={templateColumns}
    getRowId={({ name }) => name}
    primaryColumnId="message"
  />
);

/**
 * An analysis links to its run once that has a name. Before that, the name it bears within the
 * experiment is shown as plain text, followed by its phase if there is one.
 */
export const experimentDetails = getKindDetails(experimentsKindBunch, {
  firstRows: [
    ["Phase", ({ object }) => toStatus(object.getPhase())],
    ["Message", ({ object }) => object.getMessage()],
  ],
  rows: [
    ["Duration", ({ object }) => object.getDuration()],
    ["Available", ({ object }) => toAge(object.getAvailableAt())],
    [
      "Analyses",
      ({ object, ...tab }) =>
        toLines(
          object.getAnalyses().map(({ name, analysisRunName, phase }) => (
            <>
              {analysisRunName
                ? toLink(argoApiVersion, "AnalysisRun", analysisRunName, tab, object.getNs())
                : name}{" "}
              {toStatus(phase)}
            </>
          )),
        ),
    ],
  ],
  sections: [{ title: "Templates", orderNumber: 10, Component: Templates }],
});
