/*
 * Boils the conditions and replica counts of a deployment down to one word, with a sentence and a
 * sort number for it. Two orders matter here and they differ: the rules decide which word wins
 * when several hold, while the order of the explanations decides how deployments sort.
 */
import type { WorkloadCondition } from "#kube/kinds/workload/workload.ts";
import type { Deployment } from "./deployment.ts";

/** Each word with what it tells, the most urgent first. */
const explanations = {
  Error: "An error occurred.",
  Unavailable: "All pods are unavailable.",
  Unknown: "The status is unknown.",
  Stalled: "The deployment can't create replica set or progress deadline has been exceeded.",
  Paused: "Deployment rollout has been paused.",
  Pending: "The deployment is pending.",
  Scaling: "The deployment is scaling up or down.",
  Updating: "The deployment is progressing or rollout has been resumed.",
  Stopped: "The deployment has zero replicas and no errors.",
  Running: "The deployment is running and all pods are available.",
};

/**
 * Derived from the keys, so a new word needs its explanation before a rule can give it.
 */
export type DeploymentStatusWord = keyof typeof explanations;

/**
 * String keys keep the order in which they are written, so moving an explanation changes the sort
 * order: "Error" is 0 and "Running" is 9.
 */
const words = Object.keys(explanations);

/**
 * With 3 desired and 1 updated replica, minimum availability reached and reason
 * "ReplicaSetUpdated", "Updating" wins, even if the ready count would also make "Scaling" hold.
 */
export const getHumanReadableStatus = (deployment: Deployment): DeploymentStatusWord => {
  // All expected fields must match on one and the same condition; matches spread over several
  // conditions don't count.
  const has = (expected: Partial<WorkloadCondition>) =>
    deployment
      .getConditions()
      .some((condition) =>
        Object.entries(expected).every(
          ([field, value]) => condition[field as keyof WorkloadCondition] === value,
        ),
      );
  // Without a status the field is left out of the comparison, so a condition with that reason
  // matches whatever its status is.
  const isProgressing = (reason: string, status?: string) =>
    has({ type: "Progressing", reason, ...(status && { status }) });

  const desired = deployment.getDesiredReplicas();
  const updated = deployment.getUpdatedReplicas();
  const generation = deployment.getObservedGeneration();
  const isAvailable = has({
    type: "Available",
    reason: "MinimumReplicasAvailable",
    status: "True",
  });
  const hasDeadlineExceeded = isProgressing("ProgressDeadlineExceeded", "False");
  // Also true for 0 of 0 replicas, but the "Stopped" rule stands earlier and catches that case.
  const areAllUnavailable = deployment.getUnavailableReplicas() === desired;

  // Old pods stay until new ones are ready, which they may never be.
  const isReplacingPods = updated < desired || updated < deployment.getCurrentReplicas();

  // The first that holds tells most.
  const rules: readonly (readonly [DeploymentStatusWord, boolean])[] = [
    ["Unknown", !deployment.status],
    ["Stopped", desired === 0],
    ["Paused", isProgressing("DeploymentPaused")],
    [
      "Stalled",
      isAvailable && (hasDeadlineExceeded || isProgressing("ReplicaSetCreateError", "False")),
    ],
    ["Unavailable", !isAvailable && areAllUnavailable],
    [
      "Updating",
      isProgressing("DeploymentResumed") ||
        (isAvailable && isReplacingPods && isProgressing("ReplicaSetUpdated")),
    ],
    ["Error", hasDeadlineExceeded && !isAvailable],
    ["Pending", generation === 1 && areAllUnavailable],
    [
      "Scaling",
      deployment.getCurrentReadyReplicas() !== desired ||
        deployment.getCurrentAvailableReplicas() !== desired,
    ],
    [
      "Running",
      has({ type: "Available", status: "True" }) &&
        has({ type: "Progressing", status: "True" }) &&
        deployment.getCurrentAvailableReplicas() === desired &&
        updated === desired,
    ],
  ];

  // All rules are computed before one is picked, so the getters must cope with a missing status
  // too. When none holds, the word is "Unknown" as well.
  return rules.find(([, holds]) => holds)?.[0] ?? "Unknown";
};

/** The most urgent come first. */
export const toHumanReadableStatusOrderNumber = (word: string): number => words.indexOf(word);

export const getStatusOrderNumber = (deployment: Deployment): number =>
  toHumanReadableStatusOrderNumber(getHumanReadableStatus(deployment));

/**
 * Takes any string, so a word outside the list still gets a sentence that names it.
 */
export const toHumanReadableExplanation = (word: string): string =>
  explanations[word as DeploymentStatusWord] ?? `The deployment has status ${word}`;
