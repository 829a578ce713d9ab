/*
 * Defines two features of the main process that report usage: one for the connections of clusters,
 * one for the cloud tools on the user's machine. Each registers the injectables of a single module
 * and names the features that these build on. They do not depend on each other, so either can be
 * used alone, as the connection tests do.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import { telemetryMainFeature } from "#settings/telemetry/main/feature.ts";
import * as cloudTools from "./cloud-tools.ts";
import * as clusterConnections from "./cluster-connections.ts";

/** Tells the makers when clusters connect, and where these come from. */
export const telemetryForClusterConnectFeature = getFeature({
  id: "telemetry-for-cluster-connect-feature",
  // The namespace import holds just what the module exports, so an injectable has to be exported
  // there to be registered.
  register: (di) => registerInjectablesFromModules(di, [clusterConnections]),
  dependencies: [
    applicationFeature,
    clusterCommonFeature,
    clusterSourceFeature,
    entityAggregatorMainFeature,
    telemetryMainFeature,
  ],
});

/** Tells the makers which clouds the user has tools for. */
export const cloudSyncReporterFeature = getFeature({
  id: "cloud-sync-reporter",
  register: (di) => registerInjectablesFromModules(di, [cloudTools]),
  dependencies: [
    applicationFeature,
    loggerFeature,
    loginShellMainFeature,
    telemetryMainFeature,
    utilityFeature,
  ],
});
