/*
 * Bundles the injectables of this folder into three features that build on each other: writing
 * kubeconfigs, connecting clusters, and the catalog status on top. Each feature takes whole
 * modules, so the injectables that a listed module exports are registered without being named
 * here. A new module, however, has to be imported and put into one of the lists before its
 * injectables can be injected. The dependencies name the features that supply the tokens which the
 * modules inject.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterManagerFeature } from "#kube/clusters/connecting/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterPreferencesFeature } from "#kube/clusters/preferences/feature.ts";
import { kubeUtilitiesFeature } from "#kube/discovery/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { internalProxyMainFeature } from "#kube/internal-proxy/main/feature.ts";
import { clusterKubeconfigFilesFeature } from "#kube/kubeconfigs/main/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { temporaryFoldersFeature } from "#storage/temporary-folders/main/feature.ts";
import * as activation from "./activation.ts";
import * as catalogStatus from "./catalog-status.ts";
import * as checkStatus from "./check-status.ts";
import * as clusterConnection from "./cluster-connection.ts";
import * as clusterIdentity from "./cluster-identity.ts";
import * as connectAtStart from "./connect-at-start.ts";
import * as directKubeconfig from "./direct-kubeconfig.ts";
import * as disconnectRemoved from "./disconnect-removed.ts";
import * as fetchJson from "./fetch-json.ts";
import * as followDefinitions from "./follow-definitions.ts";
import * as kubeAuthProxyServer from "./kube-auth-proxy-server.ts";
import * as lookAfterCluster from "./look-after-cluster.ts";
import * as proxyKubeconfig from "./proxy-kubeconfig.ts";
import * as refreshAccessibility from "./refresh-accessibility.ts";
import * as refreshMetadata from "./refresh-metadata.ts";
import * as renewedLogin from "./renewed-login.ts";
import * as startKubeAuthProxy from "./start-kube-auth-proxy.ts";
import * as takePulse from "./take-pulse.ts";
import * as tellWindows from "./tell-windows.ts";
import * as updates from "./updates.ts";
import * as userPresence from "./user-presence.ts";
import * as writeKubeconfig from "./write-kubeconfig.ts";

/** Writes kubeconfigs by which programs reach clusters. */
export const clusterKubeconfigMainFeature = getFeature({
  id: "cluster-kubeconfig-main",
  // Kept apart from connecting, so a feature can depend on the writing of kubeconfigs without
  // pulling in the modules that hold connections open.
  register: (di) =>
    registerInjectablesFromModules(di, [directKubeconfig, proxyKubeconfig, writeKubeconfig]),
  dependencies: [
    appPathsFeature,
    clusterCommonFeature,
    clusterKubeconfigFilesFeature,
    clusterPreferencesFeature,
    internalProxyMainFeature,
    loggerFeature,
    temporaryFoldersFeature,
    userPreferencesFeature,
    utilityFeature,
  ],
});

/** Connects clusters for all windows, and knows how each of them is. */
export const clusterManagerMainFeature = getFeature({
  id: "cluster-manager-main",
  // Registering is all that connectAtStart and disconnectRemoved need to take effect: their tokens
  // belong to the start of the application, which runs them, and no other module here has to call
  // them. The logger and the cluster preferences, which look-after-cluster injects, are not among
  // the dependencies below. They come by way of clusterKubeconfigMainFeature, so whoever shortens
  // its list must think of these modules, too.
  register: (di) =>
    registerInjectablesFromModules(di, [
      activation,
      checkStatus,
      clusterConnection,
      clusterIdentity,
      connectAtStart,
      disconnectRemoved,
      fetchJson,
      followDefinitions,
      kubeAuthProxyServer,
      lookAfterCluster,
      refreshAccessibility,
      refreshMetadata,
      renewedLogin,
      startKubeAuthProxy,
      takePulse,
      tellWindows,
      updates,
      userPresence,
    ]),
  dependencies: [
    entityAggregatorMainFeature,
    kubeUtilitiesFeature,
    appPathsFeature,
    applicationFeature,
    entityAggregatorFeature,
    timersFeature,
    clusterCommonFeature,
    clusterKubeconfigMainFeature,
    clusterManagerFeature,
    computedChannelFeature,
    environmentVariablesFeature,
    execMainFeature,
    internalProxyMainFeature,
    loginShellMainFeature,
    withAutoDisposeFeature,
  ],
});

/**
 * Stands on its own above the connecting of clusters: the dependency runs from here to
 * clusterManagerMainFeature and not back, so clusters can be connected without this feature.
 * Through that one dependency it also gets the kubeconfig feature.
 */
export const entityStatusSourceKubernetesClusterContextsFeature = getFeature({
  id: "kubernetes-cluster-context-status",
  register: (di) => registerInjectablesFromModules(di, [catalogStatus]),
  dependencies: [clusterManagerMainFeature],
});
