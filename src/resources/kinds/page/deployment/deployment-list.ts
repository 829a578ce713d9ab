/*
 * Defines the deployment list with columns for pods, rollout progress, images and conditions, and
 * exports the table id and column token from the resulting bunch, which ties them to this list.
 */
import { Deployment, deploymentStoreInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Pods shows ready replicas before the replica count, so 2 ready of 3 gives 2/3.
 */
export const deploymentBunch = getKindList({
  id: "deployments",
  kindClass: Deployment,
  storeInjectionToken: deploymentStoreInjectionToken,
  columns: [
    [
      "Pods",
      80,
      (deployment) => `${deployment.getCurrentReadyReplicas()}/${deployment.getReplicas()}`,
    ],
    ["Up to date", 100, (deployment) => deployment.getUpdatedReplicas()],
    ["Available", 90, (deployment) => deployment.getCurrentAvailableReplicas()],
    ["Images", 200, (deployment) => deployment.getImages()],
    ["Conditions", 180, (deployment) => deployment.getConditionsText()],
  ],
});

export const deploymentTableId = deploymentBunch.kind;
export const deploymentColumnInjectionToken = deploymentBunch.contributables.columnInjectionToken;
