/*
 * Declares the list columns for rollouts, each a function from a rollout to its cell value.
 */
import { type Rollout, rolloutsKindBunch } from "#kube/kinds/argo/rollout.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";

/**
 * Step pairs a zero-based index with the number of steps, so "2/5" means the third step is
 * current. Rollouts without steps leave the cell undefined.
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
        const weight = rollout.getSetWeight();

        // Tests for undefined, not truthiness, so a weight of 0 shows as "0%".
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
