/*
 * Binds the shared activity model and panel to events about objects of Argo, with their own texts
 * and telemetry name.
 */
import { argoRecentActivityTableKind } from "#dashboards/gitops/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getActivityBunch } from "../activity.ts";
import { ActivityPanel } from "../activity-panel.tsx";
import { argoTelemetryName } from "./telemetry.ts";

/**
 * The slash ends the group name, so "argoproj.io/v1alpha1" matches while a longer group that
 * merely begins alike does not.
 */
export const argoRecentActivity = getActivityBunch(argoRecentActivityTableKind, (apiVersion) =>
  apiVersion.startsWith("argoproj.io/"),
);

export const ArgoRecentActivity = (tab: ClusterTab) => (
  <ActivityPanel
    {...tab}
    activity={argoRecentActivity}
    emptyText="No recent Argo CD events."
    emptyFilterText="No events match the current filter."
    telemetryName={argoTelemetryName}
  />
);
