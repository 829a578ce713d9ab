import type { KubeEvent } from "#kube/kinds/event/event.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The pages of a cluster that are no lists of kinds

export const fluxDashboardPath = "/flux";
export const argoDashboardPath = "/argocd";
export const argoRepositoriesPath = "/argocd/repositories";
export const argoClustersPath = "/argocd/clusters";

// The tables of the Argo CD dashboard, for those who add columns to them

/** An object of Argo that does not do well. */
export type ArgoNeedsAttentionRow = {
  readonly id: string;
  /** "Application", "Rollout" and others, of which there may come more. */
  readonly kind: string;
  readonly name: string;
  readonly namespace: string;
  /** Empty for kinds that are not synced with anything. */
  readonly sync: string;
  readonly health: string;
  /** Why, in the words of its controller. */
  readonly message: string;
  readonly selfLink: string;
  readonly timestamp: string | undefined;
};

/** Something that has lately happened to an object of Argo. */
export type ArgoActivityEventRow = KubeEvent;

export const argoNeedsAttentionTableKind =
  getTableKind<ArgoNeedsAttentionRow>()("argo-needs-attention");
export const argoRecentActivityTableKind =
  getTableKind<ArgoActivityEventRow>()("argo-recent-activity");
