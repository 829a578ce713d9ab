import { applicationFeature } from "#core/application/feature.ts";
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { clusterManagerFeature } from "#kube/clusters/connecting/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyMainFeature } from "#kube/internal-proxy/main/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import * as activation from "./activation.ts";
import * as catalogStatus from "./catalog-status.ts";
import * as checkStatus from "./check-status.ts";
import * as clusterConnection from "./cluster-connection.ts";
import * as fetchJson from "./fetch-json.ts";
import * as kubeAuthProxyServer from "./kube-auth-proxy-server.ts";
import * as refreshAccessibility from "./refresh-accessibility.ts";
import * as startKubeAuthProxy from "./start-kube-auth-proxy.ts";
import * as tellWindows from "./tell-windows.ts";

/** Connects clusters for all windows, and knows how each of them is. */
export const clusterManagerMainFeature = getFeature({
  id: "cluster-manager-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      activation,
      checkStatus,
      clusterConnection,
      fetchJson,
      kubeAuthProxyServer,
      refreshAccessibility,
      startKubeAuthProxy,
      tellWindows,
    ]),
  dependencies: [
    appPathsFeature,
    applicationFeature,
    clusterCommonFeature,
    clusterManagerFeature,
    computedChannelFeature,
    environmentVariablesFeature,
    execMainFeature,
    internalProxyMainFeature,
    withAutoDisposeFeature,
  ],
});

export const entityStatusSourceKubernetesClusterContextsFeature = getFeature({
  id: "kubernetes-cluster-context-status",
  register: (di) => registerInjectablesFromModules(di, [catalogStatus]),
  dependencies: [clusterManagerMainFeature],
});
