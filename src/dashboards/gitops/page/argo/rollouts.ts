/*
 * Declares how rollouts appear in lists and in the details drawer. Both declarations hang on the
 * same kind bunch; the list reads the getters directly, while the details hand the rollout to
 * three section components.
 */
import { type Rollout, rolloutsKindBunch } from "#kube/kinds/argo/rollout.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { RolloutRevisions } from "./rollout-revisions.tsx";
import { RolloutStatus } from "./rollout-status.tsx";
import { RolloutSteps } from "./rollout-steps.tsx";

/**
 * Columns return undefined where a value doesn't apply, as for the step of a rollout that has
 * none. Pods shows available over desired, so "3/5" means two pods are not yet available.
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

        // A weight of 0 is a real value and must not be lost to a truthiness test.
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
 * Conditions that are "True" are left out, so the row holds what is false or unknown.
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
      Component: RolloutSteps,
      // Keeps the Steps title from standing over an empty table.
      isVisible: (rollout) => rollout.getSteps().length > 0,
    },
    { title: "Revisions", orderNumber: 24, Component: RolloutRevisions },
  ],
});
