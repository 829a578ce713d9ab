/*
 * Builds the list page of applications straight from the application store, with columns that read
 * their values off each application, and hands out the resulting table kind and column token. Rows
 * cannot be selected, and the list is marked as made by the cluster.
 */
import { applicationsPath } from "#kube/clusters/entities/contracts.ts";
import type { Application } from "#kube/kinds/application/application.ts";
import { applications } from "#kube/kinds/application/application-store.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const applicationBunch = getKindList(applications, {
  id: "applications",
  path: applicationsPath,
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

/**
 * One kind goes out under two names, so both hold the same value.
 */
export const {
  kind: applicationTableId,
  kind: applicationsTableKind,
  columnInjectionToken: applicationColumnInjectionToken,
} = applicationBunch;
