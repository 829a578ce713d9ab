/*
 * Gathers the modules that run terminal shells in the main process into one feature, so that
 * registering it makes their injectables available in a container. Some of these act through
 * tokens of other features instead of being called by name: those of end-in-clusters wrap the
 * closing of the application and react to clusters that connect or are about to disconnect. The
 * dependencies name features whose tokens the modules inject, such as the timers for the pause
 * before a terminal closes.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterPreferencesFeature } from "#kube/clusters/preferences/feature.ts";
import { internalProxyMainFeature } from "#kube/internal-proxy/main/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { cliFeatureForMain } from "#storage/child-processes/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { clusterShellEnvMainFeature } from "#terminal/environment/main/feature.ts";
import { pseudoTerminalsFeature } from "#terminal/pseudo-terminals/main/feature.ts";
import * as closeAfterPause from "./close-after-pause.ts";
import * as containerShell from "./container-shell.ts";
import * as endInClusters from "./end-in-clusters.ts";
import * as ensureKubectl from "./ensure-kubectl.ts";
import * as lastingShell from "./lasting-shell.ts";
import * as openPods from "./node-shell/open-pods.ts";
import * as prepareNodeShell from "./node-shell/prepare-node-shell.ts";
import * as waitForRunningPod from "./node-shell/wait-for-running-pod.ts";
import * as openLocalShell from "./open-local-shell.ts";
import * as openResourceShell from "./open-resource-shell.ts";
import * as podShellArgs from "./pod-shell-args.ts";
import * as runningShells from "./running-shells.ts";
import * as shellRequestAuthenticator from "./shell-request-authenticator.ts";
import * as shellRoute from "./shell-route.ts";
import * as shellSession from "./shell-session.ts";
import * as typeAtPrompt from "./type-at-prompt.ts";

/** Runs the shells of the terminals in the docks of clusters. */
export const shellSessionsMainFeature = getFeature({
  id: "shell-sessions-main",
  // Each module is passed whole, as its namespace, so a new injectable in a listed module needs no
  // change here, while a new module needs both an import and a line in this list. Plain exports
  // such as sendFrame or bestShell come along without being injectables. Leaving out
  // end-in-clusters would cause no type error: the application would just close without ending the
  // shells first.
  register: (di) =>
    registerInjectablesFromModules(di, [
      closeAfterPause,
      containerShell,
      endInClusters,
      ensureKubectl,
      lastingShell,
      openLocalShell,
      openPods,
      openResourceShell,
      podShellArgs,
      prepareNodeShell,
      runningShells,
      shellRequestAuthenticator,
      shellRoute,
      shellSession,
      typeAtPrompt,
      waitForRunningPod,
    ]),
  dependencies: [
    appPathsFeature,
    cliFeatureForMain,
    clusterKubectlFeature,
    clusterPreferencesFeature,
    clusterShellEnvMainFeature,
    fsMainFeature,
    internalProxyMainFeature,
    kubeKindsFeature,
    loggerFeature,
    messagingFeature,
    persistedStateFeature,
    pseudoTerminalsFeature,
    timersFeature,
    utilityFeature,
  ],
});
