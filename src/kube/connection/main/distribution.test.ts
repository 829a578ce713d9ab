/*
 * Checks which distribution is named for single clues and for clues that contradict each other.
 */
import { expect, it } from "vitest";
import { type DistributionClues, detectDistribution } from "./distribution.ts";

/**
 * Gives undefined by itself, so a row's result stems from its own clues.
 */
const nothing: DistributionClues = {
  version: "v1.30.2",
  nodeLabels: new Set(),
  catalogSpec: {},
  paths: [],
};

// For "aks", the cloud's 95 outdoes the 80 of "+k3s".
it.each<[string | undefined, Partial<DistributionClues>]>([
  [undefined, {}],
  ["k3s", { version: "v1.30.2+k3s1" }],
  ["eks", { version: "v1.30.2-eks-1552ad0" }],
  ["gke", { nodeLabels: new Set(["cloud.google.com/gke-nodepool"]) }],
  ["aks", { version: "v1.30.2+k3s1", catalogSpec: { azureSubscriptionId: "1" } }],
  ["openshift", { paths: ["/apis/project.openshift.io"] }],
  ["custom", { version: "v1.30.2+own" }],
])("finds %s by %o", (expected, clues) => {
  expect(detectDistribution({ ...nothing, ...clues })).toBe(expected);
});
