import type { ComponentType } from "react";
import { getInjectionToken } from "#core/container/injection-token.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

/** A part of the overview of a cluster, of the whole width. The workloads stand at 20, the issues at 30. */
export type ClusterOverviewPart = {
  readonly orderNumber: number;
  readonly Component: ComponentType<ClusterTab>;
};

export const clusterOverviewPartInjectionToken = getInjectionToken<ClusterOverviewPart>({
  id: "cluster-overview-part",
});

/** A warning about an object of a cluster. */
export type ClusterIssueRow = {
  readonly id: string;
  /** Of the object that the warning is about. */
  readonly kind: string;
  readonly name: string;
  readonly selfLink: string;
  readonly message: string;
  readonly creationTimestamp: string;
  readonly ageMs: number;
};

export const clusterIssuesTableKind = getTableKind<ClusterIssueRow>()("cluster-issues");
