/*
 * Lists the canary steps of a rollout in a table and marks each as done, current or pending by
 * comparing its position with the rollout's current step index.
 */
import type { CanaryStep, Rollout } from "#kube/kinds/argo/rollout.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { describeStep } from "./describe-step.ts";

type StepRow = {
  readonly index: number;
  readonly step: CanaryStep;
  readonly state: "Done" | "Current" | "Pending";
};

/**
 * Holds no entry for Pending, which the state column shows as plain text.
 */
const stepColors = { Done: "success", Current: "primary" } as const;

/**
 * Positions are zero-based in the data and shown from 1, so index 0 reads as "1".
 */
const stepColumns: readonly DetailItemColumn<StepRow>[] = [
  { id: "index", header: "#", size: 50, renderValue: ({ index }) => index + 1 },
  { id: "step", header: "Step", renderValue: ({ step }) => describeStep(step) },
  {
    id: "state",
    header: "State",
    size: 100,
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
 * Once the current index reaches the number of steps, such as 3 of 3, no step is current and all
 * are done.
 */
const getStepState = (index: number, current: number): StepRow["state"] => {
  if (index < current) {
    return "Done";
  }

  return index === current ? "Current" : "Pending";
};

/** The steps of a canary, with how far it has come. */
export const RolloutSteps = ({ object }: DetailsProps<Rollout>) => (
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
