/*
 * Defines the deployment list and exports its tokens for the table, its tab and navigation. The
 * pods and status columns have a plain rawContent and their own sorting callback, so what is shown
 * and how rows are ordered are set apart. In the Pods cell, 2 available of 3 in the spec gives
 * 2/3, and a missing status gives 0/3.
 */
import { type Deployment, deploymentKindBunch } from "#kube/kinds/deployment/deployment.ts";
import {
  getHumanReadableStatus,
  getStatusOrderNumber,
} from "#kube/kinds/deployment/deployment-status.ts";
import { ageColumn, nameColumn, namespaceColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { DeploymentHumanReadableStatus } from "./human-readable-status.tsx";

/** Some may not even be there, such as those that a quota forbids. */
const getPods = ({ spec, status }: Deployment) =>
  `${status?.availableReplicas ?? 0}/${spec.replicas ?? status?.replicas ?? 0}`;

export const deploymentBunch = getKindList(deploymentKindBunch, {
  hasAllColumns: true,
  hasWarnings: true,
  columns: [
    nameColumn,
    { ...namespaceColumn, size: 200 },
    {
      id: "pods",
      header: "Pods",
      size: 100,
      content: getPods,
      rawContent: getPods,
      // Sorts by a number, because as text 10/10 would come before 2/2.
      sortingCallback: (deployment) => deployment.getCurrentReplicas(),
    },
    ["Replicas", 100, (deployment) => deployment.getCurrentReplicas()],
    ageColumn,
    {
      id: "status",
      header: "Status",
      size: 255,
      // The cell is an element, so rawContent supplies the same status as plain text.
      content: (deployment) => <DeploymentHumanReadableStatus deployment={deployment} />,
      rawContent: getHumanReadableStatus,
      sortingCallback: getStatusOrderNumber,
    },
  ],
});

/**
 * Table id and table kind both come from kind and are therefore equal.
 */
export const {
  kind: deploymentTableId,
  kind: deploymentsTableKind,
  columnInjectionToken: deploymentColumnInjectionToken,
  showTabBunch: showDeploymentsTabBunch,
  showTabInjectionToken: showDeploymentsTabInjectionToken,
  navigationTargetKind: deploymentsNavigationTargetKind,
  navigateToInjectionToken: navigateToDeploymentsInjectionToken,
} = deploymentBunch;
