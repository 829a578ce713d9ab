/*
 * Registers what main needs to work out a cluster's shell environment: the base variables, the
 * kubeconfig copies, and the step that joins them and answers windows. The dependencies bring in
 * the features that these modules build on, such as the login shell and kubectl.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterManagerMainFeature } from "#kube/connection/main/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import * as baseEnvironment from "./base-environment.ts";
import * as clusterEnvironment from "./cluster-environment.ts";
import * as kubeconfigOfShell from "./kubeconfig-of-shell.ts";

/** Knows the environment in which shells and programs reach a cluster. */
export const clusterShellEnvMainFeature = getFeature({
  id: "cluster-shell-env-main",
  // Takes whole modules, so an injectable has to be exported from one of the three to be
  // registered here.
  register: (di) =>
    registerInjectablesFromModules(di, [baseEnvironment, clusterEnvironment, kubeconfigOfShell]),
  dependencies: [
    appPathsFeature,
    clusterCommonFeature,
    clusterKubectlFeature,
    clusterManagerMainFeature,
    environmentVariablesMainFeature,
    loggerFeature,
    loginShellMainFeature,
    messagingFeature,
  ],
});
