import { toResourcePath } from "#kube/api/paths.ts";
import {
  AnalysisRun,
  AnalysisTemplate,
  ClusterAnalysisTemplate,
} from "#kube/kinds/argo/analyses.ts";
import { Application, ApplicationSet, AppProject } from "#kube/kinds/argo/argo-cd.ts";
import { Experiment } from "#kube/kinds/argo/experiment.ts";
import { Rollout } from "#kube/kinds/argo/rollout.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";
import { argoClustersPath, argoDashboardPath, argoRepositoriesPath } from "../contracts.ts";

export const argoGroupId = "argocd";
export const argoSettingsGroupId = "argo-settings";
export const argoRolloutsGroupId = "argo-rollouts";

const kindsOfArgoCd = [Application, ApplicationSet, AppProject];
const kindsOfRollouts = [
  Rollout,
  AnalysisRun,
  AnalysisTemplate,
  ClusterAnalysisTemplate,
  Experiment,
];

const toPaths = (kinds: readonly { readonly apiBase: string }[]) =>
  kinds.flatMap(({ apiBase }) => toResourcePath(apiBase) ?? []);

/** Stands also in clusters that have nothing but Argo Rollouts. */
export const argoGroup = getNavigatorGroupBunch({
  groupId: argoGroupId,
  name: "Argo CD",
  isForAll: true,
  shownFor: toPaths([...kindsOfArgoCd, ...kindsOfRollouts]),
  pages: [{ id: "argo-dashboard", name: "Dashboard", path: argoDashboardPath }],
  kinds: kindsOfArgoCd,
  idPrefix: "argo-",
});

export const argoSettingsGroup = getNavigatorGroupBunch({
  groupId: argoSettingsGroupId,
  parentGroupId: argoGroupId,
  name: "Settings",
  isForAll: true,
  shownFor: toPaths(kindsOfArgoCd),
  pages: [
    { id: "argo-repositories", name: "Repositories", path: argoRepositoriesPath },
    { id: "argo-clusters", name: "Clusters", path: argoClustersPath },
  ],
});

export const argoRolloutsGroup = getNavigatorGroupBunch({
  groupId: argoRolloutsGroupId,
  parentGroupId: argoGroupId,
  name: "Rollouts",
  isForAll: true,
  kinds: kindsOfRollouts,
  idPrefix: "argo-rollouts-",
});
