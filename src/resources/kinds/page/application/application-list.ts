import { applicationsPath } from "#kube/clusters/entities/contracts.ts";
import { Application } from "#kube/kinds/application/application.ts";
import { applicationStoreInjectionToken } from "#kube/kinds/application/application-store.ts";
import { applicationsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const applicationBunch = getKindList({
  id: applicationsTableKind,
  kindClass: Application,
  path: applicationsPath,
  storeInjectionToken: applicationStoreInjectionToken,
  isMadeByCluster: true,
  layout: { isSelectable: false },
  columns: [
    ["Version", 90, (application) => application.getVersion()],
    ["Part Of", 110, (application) => application.getPartOf()],
    ["Managed By", 110, (application) => application.getManagedBy()],
    ["Workloads", 100, (application) => application.getWorkloads().length],
    ["Pods", 60, (application) => application.getPods().length],
    getStatusColumn((application: Application) => application.getStatus(), { size: 100 }),
  ],
});

export const applicationTableId = applicationBunch.kind;
export const applicationColumnInjectionToken = applicationBunch.contributables.columnInjectionToken;
