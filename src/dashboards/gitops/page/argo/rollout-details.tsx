/*
 * Builds the details of a rollout from one extra row and three sections: status, steps and
 * revisions. The rollout object feeds them all through its getters, first as name and value pairs,
 * then as a table of canary steps marked by progress. The revisions table also needs the replica
 * sets the rollout owns; these come from an injected lookup for the cluster and get their roles by
 * comparing pod template hashes. The declaration at the end ties the three components to the
 * rollout kind.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { AnalysisRun } from "#kube/kinds/argo/analyses.ts";
import { Experiment } from "#kube/kinds/argo/experiment.ts";
import {
  type CanaryStep,
  type Rollout,
  type RolloutReplicas,
  rolloutsKindBunch,
} from "#kube/kinds/argo/rollout.ts";
import {
  type ReplicaSet,
  replicaSetStoreInjectionToken,
} from "#kube/kinds/replica-set/replica-set.ts";
import { replicaSetsByOwnerIdForInjectionToken } from "#kube/kinds/replica-set/replica-sets-by-owner.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { KubeResourceTimestamp } from "#resources/details/page/texts.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { KubeObjectAge } from "#resources/lists/page/kube-object-age.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { DrawerItem, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { describeStep } from "./describe-step.ts";
import { argoApiVersion } from "./values.tsx";

/** The word for a state of Argo Rollouts. */
const StateBadge = ({ state }: { readonly state: string }) => (
  <Badge>
    <StatusText status={state} />
  </Badge>
);

/**
 * Keeps the five counts in a fixed order, for example "5 desired, 6 current, 2 updated, 5 ready, 5
 * available" in the middle of an update.
 */
export const describeReplicas = ({
  desired,
  current,
  updated,
  ready,
  available,
}: RolloutReplicas): string =>
  `${desired} desired, ${current} current, ${updated} updated, ${ready} ready, ${available} available`;

/**
 * The keys are the values that getStrategyName returns, so a strategy added there needs a label
 * here too.
 */
const strategyNames = { Canary: "Canary", BlueGreen: "Blue-Green" };

/**
 * Falls back to "Yes" so that a fact without a known time, such as an abort, still has something
 * to show.
 */
const Timestamp = ({ timestamp }: { readonly timestamp: string | undefined }) =>
  timestamp ? <KubeResourceTimestamp timestamp={timestamp} /> : "Yes";

/**
 * Builds the candidate rows and leaves the choice to RolloutStatus, which drops those with
 * undefined, false or empty text as value. That is why conditions can stand inside the list as
 * plain && expressions.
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

  // A pause can come from the spec and from conditions at once, and both are listed.
  // filter(Boolean) removes the false left by an unpaused spec and any missing reason; with
  // nothing left, the joined text is empty and the row disappears.
  const pauses = [
    rollout.isPausedBySpec() && "By user",
    ...rollout.getPauseConditions().map(({ reason }) => reason),
  ].filter(Boolean);

  // The order here is the order on screen. The step index counts from zero, so "2/5" means two
  // steps are done and the third is running. The actual weight is compared with undefined so that
  // 0 still shows as "0%". Auto-promotion counts as enabled unless the spec says false outright.
  // Each current analysis run adds a row of its own, so the number of rows varies and names can
  // repeat, which rules the name out as a React key.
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
const RolloutStatus = ({ object, ...tab }: DetailsProps<Rollout>) =>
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

/**
 * One canary step joined with its position and its progress, worked out anew on each render of
 * Steps.
 */
type StepRow = {
  readonly index: number;
  readonly step: CanaryStep;
  readonly state: "Done" | "Current" | "Pending";
};

/**
 * Pending has no colour on purpose of the types: the state column must handle it before looking up
 * a colour here.
 */
const stepColors = { Done: "success", Current: "primary" } as const;

const stepColumns: readonly DetailItemColumn<StepRow>[] = [
  { id: "index", header: "#", size: 50, renderValue: ({ index }) => index + 1 },
  { id: "step", header: "Step", renderValue: ({ step }) => describeStep(step) },
  {
    id: "state",
    header: "State",
    size: 100,
    // The cell may be a badge element, so sorting gets the bare word instead.
    getSortValue: ({ state }) => state,
    renderValue: ({ state }) =>
      state === "Pending" ? (
        state
      ) : (
        <Badge label={state} $backgroundColor={stepColors[state]} $color="white" />
      ),
  },
];

/**
 * With the current index at 2 in a list of four steps, 0 and 1 are done, 2 is current and 3 is
 * pending. An index equal to the number of steps marks them all as done.
 */
const getStepState = (index: number, current: number): StepRow["state"] => {
  if (index < current) {
    return "Done";
  }

  return index === current ? "Current" : "Pending";
};

/**
 * A rollout that reports no current index is treated as standing at step 0, so its first step
 * shows as current. The position serves as row id, which is unique within one list even when two
 * steps are identical.
 */
const Steps = ({ object }: DetailsProps<Rollout>) => (
  <DetailItemTable
    items={object.getSteps().map((step, index) => ({
      index,
      step,
      state: getStepState(index, object.getCurrentStepIndex() ?? 0),
    }))}
    columns={stepColumns}
    getRowId={({ index }) => String(index)}
    primaryColumnId="step"
  />
);

/**
 * Returns the revision as text for display; a replica set without the annotation gives a blank
 * cell.
 */
const getRevisionText = (replicaSet: ReplicaSet) =>
  replicaSet.metadata.annotations?.["rollout.argoproj.io/revision"] ?? "";

/**
 * Turns the revision into a number for ordering: as text, "10" would sort before "9".
 */
export const revisionOf = (replicaSet: ReplicaSet): number => Number(getRevisionText(replicaSet));

/**
 * Asks for just the getters that revisionRoles reads, so a caller needs no complete rollout.
 */
type RolloutWithHashes = Pick<
  Rollout,
  "getStableHash" | "getStrategyName" | "getActiveHash" | "getPreviewHash" | "getCurrentHash"
>;

/** The roles of the replica set with a hash in its rollout: "stable", "active" */
export const revisionRoles = (
  rollout: RolloutWithHashes,
  hash: string | undefined,
): readonly string[] => {
  // Must come before the comparisons: a rollout may lack a hash as well, and undefined ===
  // undefined would then give an unlabelled replica set a role.
  if (!hash) {
    return [];
  }

  const isStable = rollout.getStableHash() === hash;
  const isActive = rollout.getActiveHash() === hash;

  // Active wins over preview when both selectors point at the same hash, and stable wins over
  // canary. With stable and active at "a" and preview at "b", hash "a" gives "stable" and
  // "active", while "b" gives "preview". A rollout with no known strategy takes the canary branch.
  const others =
    rollout.getStrategyName() === "BlueGreen"
      ? [isActive && "active", !isActive && rollout.getPreviewHash() === hash && "preview"]
      : [!isStable && rollout.getCurrentHash() === hash && "canary"];

  // Comparing with false, rather than filtering by truthiness, lets TypeScript infer that only
  // strings remain.
  return [isStable && "stable", ...others].filter((role) => role !== false);
};

type RevisionRow = { readonly replicaSet: ReplicaSet; readonly roles: string };

/**
 * Takes the tab because the name column links to the replica set within that cluster tab; the
 * other columns depend on the row alone.
 */
export const revisionColumnsFor = (tab: ClusterTab): readonly DetailItemColumn<RevisionRow>[] => [
  {
    id: "revision",
    header: "#",
    size: 50,
    // Sorts by number while the cell shows the annotation text.
    getSortValue: ({ replicaSet }) => revisionOf(replicaSet),
    renderValue: ({ replicaSet }) => getRevisionText(replicaSet),
  },
  {
    id: "name",
    header: "Name",
    size: 260,
    getSortValue: ({ replicaSet }) => replicaSet.getName(),
    renderValue: ({ replicaSet }) => <KubeObjectDetailsLink object={replicaSet} {...tab} />,
  },
  { id: "role", header: "Role", size: 110, renderValue: ({ roles }) => roles },
  {
    id: "images",
    header: "Images",
    renderValue: ({ replicaSet }) => replicaSet.getImages().join(", "),
  },
  {
    id: "pods",
    header: "Pods",
    size: 60,
    renderValue: ({ replicaSet }) => `${replicaSet.getCurrent()}/${replicaSet.getDesired()}`,
  },
  {
    id: "age",
    header: "Age",
    size: 60,
    // Negated so that ascending order puts the newest replica set, the one with the smallest age,
    // first.
    getSortValue: ({ replicaSet }) => -replicaSet.getCreationTimestamp(),
    renderValue: ({ replicaSet }) => <KubeObjectAge object={replicaSet} />,
  },
];

/**
 * The observer wrapper matters: the replica sets are read with get() during render, so the table
 * follows them as they change.
 */
const Revisions = observer(({ object, ...tab }: DetailsProps<Rollout>) => {
  const getReplicaSets = useInject(replicaSetsByOwnerIdForInjectionToken, {
    clusterId: tab.clusterId,
  });
  // Injected just for its loading state, which tells "none yet" apart from "none at all".
  const replicaSets = useInject(replicaSetStoreInjectionToken, { clusterId: tab.clusterId });
  // toSorted copies the list, so the array held by the shared lookup keeps its order. Revisions 3,
  // 10 and 9 come out as 10, 9, 3.
  const rows = getReplicaSets({ ownerId: object.getId(), namespace: object.getNs() ?? "" })
    .get()
    .toSorted((one, other) => revisionOf(other) - revisionOf(one))
    .map((replicaSet) => ({
      replicaSet,
      roles: revisionRoles(object, replicaSet.metadata.labels?.["rollouts-pod-template-hash"]).join(
        ", ",
      ),
    }));

  // While the store is still loading this returns false, which React renders as nothing, so "No
  // revisions" doesn't flash up too early.
  if (rows.length === 0) {
    return replicaSets.isLoaded && <NoItemsDetailItem>No revisions</NoItemsDetailItem>;
  }

  return (
    <DetailItemTable
      items={rows}
      columns={revisionColumnsFor(tab)}
      getRowId={({ replicaSet }) => replicaSet.getId()}
      primaryColumnId="images"
    />
  );
});

/**
 * The Conditions row lists just those whose status isn't "True", so "False" and "Unknown" both
 * appear with their message.
 */
export const rolloutDetails = getKindDetails(rolloutsKindBunch, {
  rows: [
    [
      "Conditions",
      ({ object }) =>
        toLines(
          object
            .getConditions()
            .filter(({ status }) => status !== "True")
            .map(({ type, message }) => `${type}: ${message}`),
        ),
    ],
  ],
  sections: [
    { title: "Rollout", orderNumber: 20, Component: RolloutStatus },
    {
      title: "Steps",
      orderNumber: 22,
      Component: Steps,
      // Without steps the whole section is left out, instead of showing an empty table.
      isVisible: (rollout) => rollout.getSteps().length > 0,
    },
    { title: "Revisions", orderNumber: 24, Component: Revisions },
  ],
});
