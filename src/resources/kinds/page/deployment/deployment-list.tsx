import { Deployment, deploymentStoreInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import {
  getHumanReadableStatus,
  getStatusOrderNumber,
} from "#kube/kinds/deployment/deployment-status.ts";
import { deploymentsTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn, nameColumn, namespaceColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { DeploymentHumanReadableStatus } from "./human-readable-status.tsx";

const getPods = ({ status }: Deployment) =>
  `${status?.availableReplicas ?? 0}/${status?.replicas ?? 0}`;

export const deploymentBunch = getKindList({
  id: deploymentsTableKind,
  kindClass: Deployment,
  storeInjectionToken: deploymentStoreInjectionToken,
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
      sortingCallback: (deployment) => deployment.getCurrentReplicas(),
    },
    ["Replicas", 100, (deployment) => deployment.getCurrentReplicas()],
    ageColumn,
    {
      id: "status",
      header: "Status",
      size: 255,
      content: (deployment) => <DeploymentHumanReadableStatus deployment={deployment} />,
      rawContent: getHumanReadableStatus,
      sortingCallback: getStatusOrderNumber,
    },
  ],
});

export const deploymentTableId = deploymentBunch.kind;
export const deploymentColumnInjectionToken = deploymentBunch.contributables.columnInjectionToken;
