/*
 * Declares the list columns, the detail rows and the table of templates for the experiments of
 * Argo Rollouts. The phase stands first in both list and details. The analyses of an experiment
 * link to the runs they started, and the templates get a table of their own with the state of
 * their pods.
 */
import { type Experiment, experimentsKindBunch } from "#kube/kinds/argo/experiment.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge, toLines, toLink } from "#resources/details/page/values.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { argoApiVersion, toStatus } from "./values.tsx";

export const experimentsBunch = getKindView(experimentsKindBunch, {
  columns: [
    getStatusColumn((experiment: Experiment) => experiment.getPhase(), { size: 110 }),
    ["Templates", 200, (experiment) => experiment.getTemplates().map(({ name }) => name)],
    ["Duration", 90, (experiment) => experiment.getDuration()],
    ["Message", 240, (experiment) => experiment.getMessage()],
  ],
});

/**
 * Derived from the getter, so the columns follow whatever it returns.
 */
type ExperimentTemplate = ReturnType<Experiment["getTemplates"]>[number];

const templateColumns: readonly DetailItemColumn<ExperimentTemplate>[] = [
  { id: "name", header: "Name", size: 140, renderValue: ({ name }) => name },
  {
    id: "pods",
    header: "Pods",
    size: 70,
    // Ready before desired: one ready pod of two shows as "1/2".
    renderValue: ({ readyReplicas, desiredReplicas }) => `${readyReplicas}/${desiredReplicas}`,
  },
  {
    id: "status",
    header: "Status",
    size: 110,
    // The cell shows what `toStatus` makes of the status, so sorting gets the raw value.
    getSortValue: ({ status }) => status,
    renderValue: ({ status }) => toStatus(status),
  },
  { id: "message", header: "Message", renderValue: ({ message }) => message },
];

/**
 * Names serve as row ids, so they have to be unique within an experiment.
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
 * An analysis links to its run in the experiment's own namespace. While `analysisRunName` is
 * missing there is nothing to link to, so the analysis's own name is shown, followed by its phase
 * in either case.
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
