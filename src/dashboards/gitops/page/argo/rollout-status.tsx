/*
 * Shows the state of a rollout as drawer rows. One function turns the rollout into an ordered list
 * of name and value pairs, using undefined, false or empty text for what doesn't apply, and the
 * component renders the pairs that are left. Links and timestamps need the cluster tab, which
 * travels from the component's props into that function.
 */
import type { ReactNode } from "react";
import { AnalysisRun } from "#kube/kinds/argo/analyses.ts";
import { Experiment } from "#kube/kinds/argo/experiment.ts";
import type { Rollout, RolloutReplicas } from "#kube/kinds/argo/rollout.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { KubeResourceTimestamp } from "#resources/details/page/texts.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { argoApiVersion } from "./values.tsx";

/** The word for a state of Argo Rollouts. */
const StateBadge = ({ state }: { readonly state: string }) => (
  <Badge>
    <StatusText status={state} />
  </Badge>
);

export const describeReplicas = ({
  desired,
  current,
  updated,
  ready,
  available,
}: RolloutReplicas): string =>
  `${desired} desired, ${current} current, ${updated} updated, ${ready} ready, ${available} available`;

/**
 * Indexed directly by the result of getStrategyName, so the keys must match its values exactly.
 */
const strategyNames = { Canary: "Canary", BlueGreen: "Blue-Green" };

/**
 * "Yes" covers an aborted rollout whose time of abort isn't known. The Restarted row doesn't reach
 * this fallback, because it is built only when there is a timestamp.
 */
const Timestamp = ({ timestamp }: { readonly timestamp: string | undefined }) =>
  timestamp ? <KubeResourceTimestamp timestamp={timestamp} /> : "Yes";

/**
 * Returns all rows, including those that don't apply; the filter in RolloutStatus has to stay in
 * step with the empty values used here.
 */
const getRows = (
  rollout: Rollout,
  tab: ClusterTab,
): readonly (readonly [name: string, value: ReactNode])[] => {
  const namespace = rollout.getNs();
  const canary = rollout.getCanaryStrategy();
  const blueGreen = rollout.getBlueGreenStrategy();
  const strategyName = rollout.getStrategyName();
  const message = rollout.getMessage();
  const steps = rollout.getSteps();
  const actualWeight = rollout.getActualWeight();
  const experiment = rollout.getCurrentExperiment();
  const workload = rollout.getWorkloadRef();

  // Paused in the spec and by a condition with the reason "CanaryPauseStep" gives "By user,
  // CanaryPauseStep". No pause at all gives empty text, which hides the row.
  const pauses = [
    rollout.isPausedBySpec() && "By user",
    ...rollout.getPauseConditions().map(({ reason }) => reason),
  ].filter(Boolean);

  // Canary and blue-green rows can share one list because the settings of the strategy not in use
  // are undefined and hide their rows. A missing autoPromotionEnabled reads as "Enabled"; just an
  // explicit false disables it. An actual weight of 0 is kept as "0%". Rows are keyed by position,
  // since several analysis runs share one name.
  return [
    [
      "Status",
      <>
        <StateBadge state={rollout.getPhase()} />
        {message && ` — ${message}`}
      </>,
    ],
    ["Strategy", strategyName ? strategyNames[strategyName] : "None"],
    ["Step", steps.length > 0 && `${rollout.getCurrentStepIndex()}/${steps.length}`],
    ["Set weight", canary && `${rollout.getSetWeight()}%`],
    ["Actual weight", actualWeight !== undefined && `${actualWeight}%`],
    ["Stable service", canary?.stableService],
    ["Canary service", canary?.canaryService],
    ["Active service", blueGreen?.activeService],
    ["Preview service", blueGreen?.previewService],
    [
      "Auto-promotion",
      blueGreen && (blueGreen.autoPromotionEnabled === false ? "Disabled" : "Enabled"),
    ],
    ["Paused", pauses.join(", ")],
    ["Aborted", rollout.isAborted() && <Timestamp timestamp={rollout.getAbortedAt()} />],
    ...rollout.getCurrentAnalysisRuns().map(
      ({ name, status }) =>
        [
          "Analysis run",
          <>
            {toLink(argoApiVersion, AnalysisRun.kind, name, tab, namespace)}{" "}
            {status && <StateBadge state={status} />}
          </>,
        ] as const,
    ),
    ["Experiment", toLink(argoApiVersion, Experiment.kind, experiment, tab, namespace)],
    ["Replicas", describeReplicas(rollout.getReplicas())],
    ["Images", rollout.getImages().join(", ")],
    [
      "Workload",
      toLink(
        workload?.apiVersion ?? "apps/v1",
        workload?.kind ?? "Deployment",
        workload?.name,
        tab,
        namespace,
      ),
    ],
    ["Restarted", rollout.getRestartedAt() && <Timestamp timestamp={rollout.getRestartedAt()} />],
  ];
};

/** How far a rollout has come. */
export const RolloutStatus = ({ object, ...tab }: DetailsProps<Rollout>) =>
  getRows(object, tab).map(
    ([name, value], index) =>
      value !== undefined &&
      value !== false &&
      value !== "" && (
        <DrawerItem key={String(index)} name={name}>
          {value}
        </DrawerItem>
      ),
  );
