/*
 * Defines the list views of the Argo kinds: which columns each list has and how a cell gets its
 * value from the object. A column is either a tuple of header, width and getter, or comes from a
 * helper for statuses or times. The getters read from the object at hand alone and fetch nothing.
 * Two helpers for destinations are exported as well, and the details of the same kinds use them,
 * so that a destination reads the same in both places.
 */
import {
  type AnalysisTemplate,
  analysisRunsKindBunch,
  analysisTemplatesKindBunch,
  clusterAnalysisTemplatesKindBunch,
  getMetricProvider,
} from "#kube/kinds/argo/analyses.ts";
import {
  type Application,
  type ApplicationDestination,
  type ApplicationSet,
  applicationSetsKindBunch,
  applicationsKindBunch,
  appProjectsKindBunch,
} from "#kube/kinds/argo/argo-cd.ts";
import { type Experiment, experimentsKindBunch } from "#kube/kinds/argo/experiment.ts";
import { type Rollout, rolloutsKindBunch } from "#kube/kinds/argo/rollout.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn, type KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { getAttentionRow } from "./trouble.ts";

/** Whether that is the cluster that Argo CD runs in. */
export const isOwnCluster = ({ name, server }: ApplicationDestination = {}): boolean =>
  name === "in-cluster" || server === "https://kubernetes.default.svc";

/** "in-cluster/shop" */
export const formatDestination = (destination: ApplicationDestination = {}): string =>
  [
    isOwnCluster(destination) ? "in-cluster" : (destination.name ?? destination.server),
    destination.namespace,
  ]
    .filter(Boolean)
    .join("/");

/**
 * Two status columns stand side by side, so each gets an id and a header of its own. An
 * application that has not been compared or assessed yet shows "Unknown" instead of an empty cell.
 * Sources may be several, and the cell receives the repository of each.
 */
export const argoApplicationsBunch = getKindView(applicationsKindBunch, {
  // Those that are made of workloads have a list as well.
  id: "argo-applications",
  columns: [
    getStatusColumn((application: Application) => application.getSyncStatus() ?? "Unknown", {
      id: "sync",
      header: "Sync",
      size: 95,
    }),
    getStatusColumn((application: Application) => application.getHealthStatus() ?? "Unknown", {
      id: "health",
      header: "Health",
      size: 100,
    }),
    ["Project", 100, (application) => application.getProject()],
    ["Destination", 160, (application) => formatDestination(application.getDestination())],
    ["Source", 240, (application) => application.getSources().map(({ repoURL }) => repoURL)],
    ["Revision", 100, (application) => application.getTargetRevision()],
  ],
});

/**
 * A set has its status worked out by getAttentionRow, which the cell shares with the search for
 * trouble. No row from there means that nothing is wrong, hence "Healthy". The other columns read
 * the template of the set, and a set without a template source gives undefined for its repository.
 */
export const applicationSetsBunch = getKindView(applicationSetsKindBunch, {
  columns: [
    getStatusColumn(
      (applicationSet: ApplicationSet) => getAttentionRow(applicationSet)?.health ?? "Healthy",
      { size: 100 },
    ),
    ["Generators", 130, (applicationSet) => applicationSet.getGeneratorTypes()],
    ["Project", 100, (applicationSet) => applicationSet.getTemplateProject()],
    [
      "Destination",
      160,
      (applicationSet) => formatDestination(applicationSet.getTemplateDestination()),
    ],
    ["Source", 240, (applicationSet) => applicationSet.getTemplateSource()?.repoURL],
  ],
});

/**
 * Destinations are formatted one by one, so a project that allows two namespaces of its own
 * cluster gets two entries, such as "in-cluster/shop" and "in-cluster/blog".
 */
export const appProjectsBunch = getKindView(appProjectsKindBunch, {
  columns: [
    ["Description", 220, (project) => project.getDescription()],
    ["Sources", 240, (project) => project.getSourceRepos()],
    ["Destinations", 220, (project) => project.getDestinations().map(formatDestination)],
  ],
});

/**
 * The step is left out for a rollout without steps, where "0/0" would tell nothing. With five
 * steps and a current index of 2 the cell reads "2/5". Pods are counted as available over desired.
 */
export const rolloutsBunch = getKindView(rolloutsKindBunch, {
  columns: [
    getStatusColumn((rollout: Rollout) => rollout.getPhase(), { size: 100 }),
    ["Strategy", 90, (rollout) => rollout.getStrategyName()],
    [
      "Step",
      70,
      (rollout) =>
        rollout.getSteps().length > 0
          ? `${rollout.getCurrentStepIndex()}/${rollout.getSteps().length}`
          : undefined,
    ],
    [
      "Weight",
      75,
      (rollout) => {
        // The check is for undefined and not for a falsy value, since a weight of 0 is a real
        // setting and has to show as "0%".
        const weight = rollout.getSetWeight();

        return weight === undefined ? undefined : `${weight}%`;
      },
    ],
    [
      "Pods",
      70,
      (rollout) => `${rollout.getReplicas().available}/${rollout.getReplicas().desired}`,
    ],
    ["Message", 240, (rollout) => rollout.getMessage()],
  ],
});

/**
 * The owner is optional, so a run that nothing has made leaves "Made For" empty.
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
 * Shared by the namespaced and the cluster-wide templates, so a change here alters both lists.
 * Providers are given per metric, repeats included: two metrics of one provider hand over two
 * entries, in the order of the metric names beside them.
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
 * The phase is the status here, and templates are listed by name; their pods and messages are left
 * to the details.
 */
export const experimentsBunch = getKindView(experimentsKindBunch, {
  columns: [
    getStatusColumn((experiment: Experiment) => experiment.getPhase(), { size: 110 }),
    ["Templates", 200, (experiment) => experiment.getTemplates().map(({ name }) => name)],
    ["Duration", 90, (experiment) => experiment.getDuration()],
    ["Message", 240, (experiment) => experiment.getMessage()],
  ],
});
