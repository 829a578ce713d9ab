/*
 * Declares a top navigator group and two groups placed under it, linked through the exported ids.
 * The top group takes the paths of both Argo CD and Argo Rollouts, while the settings group takes
 * those of Argo CD alone. A cluster that serves only rollouts therefore gets the dashboard and the
 * rollouts group, but no settings.
 */
import {
  AnalysisRun,
  AnalysisTemplate,
  ClusterAnalysisTemplate,
} from "#kube/kinds/argo/analyses.ts";
import { Application, ApplicationSet, AppProject } from "#kube/kinds/argo/argo-cd.ts";
import { Experiment } from "#kube/kinds/argo/experiment.ts";
import { Rollout } from "#kube/kinds/argo/rollout.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";
import {
  argoCdResources,
  argoClustersPath,
  argoDashboardPath,
  argoRepositoriesPath,
  argoRolloutsResources,
} from "../contracts.ts";

export const argoGroupId = "argocd";
export const argoSettingsGroupId = "argo-settings";
export const argoRolloutsGroupId = "argo-rollouts";

/** Stands also in clusters that have nothing but Argo Rollouts. */
export const argoGroup = getNavigatorGroupBunch({
  groupId: argoGroupId,
  name: "Argo CD",
  isForAll: true,
  shownFor: [...argoCdResources, ...argoRolloutsResources],
  pages: [{ id: "argo-dashboard", name: "Dashboard", path: argoDashboardPath }],
  kinds: [Application, ApplicationSet, AppProject],
  idPrefix: "argo-",
});

/**
 * It lists pages but no kinds, so shownFor is all that ties it to what a cluster serves.
 */
export const argoSettingsGroup = getNavigatorGroupBunch({
  groupId: argoSettingsGroupId,
  parentGroupId: argoGroupId,
  name: "Settings",
  isForAll: true,
  shownFor: argoCdResources,
  pages: [
    { id: "argo-repositories", name: "Repositories", path: argoRepositoriesPath },
    { id: "argo-clusters", name: "Clusters", path: argoClustersPath },
  ],
});

/**
 * Needs no shownFor: the navigator test expects it from a served kind alone.
 */
export const argoRolloutsGroup = getNavigatorGroupBunch({
  groupId: argoRolloutsGroupId,
  parentGroupId: argoGroupId,
  name: "Rollouts",
  isForAll: true,
  kinds: [Rollout, AnalysisRun, AnalysisTemplate, ClusterAnalysisTemplate, Experiment],
  idPrefix: "argo-rollouts-",
});
