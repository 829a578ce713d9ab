/*
 * Declares a top navigator group with a dashboard page and two kinds, and three groups of further
 * kinds that hang under it by naming its id as their parent. The lower groups give no shownFor,
 * only their kinds.
 */
import { HelmRelease, Kustomization } from "#kube/kinds/flux/deployers.ts";
import { ImagePolicy, ImageRepository, ImageUpdateAutomation } from "#kube/kinds/flux/images.ts";
import { Alert, Provider, Receiver } from "#kube/kinds/flux/notifications.ts";
import {
  Bucket,
  ExternalArtifact,
  GitRepository,
  HelmRepository,
  OCIRepository,
} from "#kube/kinds/flux/sources.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";
import { fluxDashboardPath, fluxResources } from "../contracts.ts";

export const fluxGroupId = "flux";
export const fluxSourcesGroupId = "flux-sources";
export const fluxImageAutomationGroupId = "flux-image-automation";
export const fluxNotificationsGroupId = "flux-notifications";

/**
 * Spread first in each group, so a group's own properties would win over these.
 */
const common = { idPrefix: "flux-", isForAll: true };

export const fluxGroup = getNavigatorGroupBunch({
  ...common,
  groupId: fluxGroupId,
  name: "Flux",
  shownFor: fluxResources,
  pages: [{ id: "flux-dashboard", name: "Dashboard", path: fluxDashboardPath }],
  kinds: [Kustomization, HelmRelease],
});

/**
 * ExternalArtifact isn't among fluxResources, yet the navigator test expects both the dashboard
 * and this group in a cluster that serves nothing else of Flux.
 */
export const fluxSourcesGroup = getNavigatorGroupBunch({
  ...common,
  groupId: fluxSourcesGroupId,
  parentGroupId: fluxGroupId,
  name: "Sources",
  kinds: [GitRepository, OCIRepository, HelmRepository, Bucket, ExternalArtifact],
});

export const fluxImageAutomationGroup = getNavigatorGroupBunch({
  ...common,
  groupId: fluxImageAutomationGroupId,
  parentGroupId: fluxGroupId,
  name: "Image Automation",
  kinds: [ImageRepository, ImagePolicy, ImageUpdateAutomation],
});

export const fluxNotificationsGroup = getNavigatorGroupBunch({
  ...common,
  groupId: fluxNotificationsGroupId,
  parentGroupId: fluxGroupId,
  name: "Notifications",
  kinds: [Alert, Provider, Receiver],
});
