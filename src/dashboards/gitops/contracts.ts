import { toResourcePath } from "#kube/api/paths.ts";
import {
  AnalysisRun,
  AnalysisTemplate,
  ClusterAnalysisTemplate,
} from "#kube/kinds/argo/analyses.ts";
import { Application, ApplicationSet, AppProject } from "#kube/kinds/argo/argo-cd.ts";
import { Experiment } from "#kube/kinds/argo/experiment.ts";
import { Rollout } from "#kube/kinds/argo/rollout.ts";
import type { KubeEvent } from "#kube/kinds/event/event.ts";
import { HelmRelease, Kustomization } from "#kube/kinds/flux/deployers.ts";
import { Bucket, GitRepository, HelmRepository, OCIRepository } from "#kube/kinds/flux/sources.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The pages of a cluster that are no lists of kinds

export const fluxDashboardPath = "/flux";
export const argoDashboardPath = "/argocd";
export const argoRepositoriesPath = "/argocd/repositories";
export const argoClustersPath = "/argocd/clusters";

const toPaths = (kinds: readonly { readonly apiBase: string }[]): readonly string[] =>
  kinds.flatMap(({ apiBase }) => toResourcePath(apiBase) ?? []);

// A cluster that serves one of these paths has Flux, or Argo CD or Argo Rollouts.

export const fluxResources = toPaths([
  GitRepository,
  HelmRepository,
  OCIRepository,
  Bucket,
  Kustomization,
  HelmRelease,
]);
export const argoCdResources = toPaths([Application, ApplicationSet, AppProject]);
export const argoRolloutsResources = toPaths([
  Rollout,
  AnalysisRun,
  AnalysisTemplate,
  ClusterAnalysisTemplate,
  Experiment,
]);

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
