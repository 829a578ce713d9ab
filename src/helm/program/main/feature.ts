/*
 * Bundles what is needed to run helm into one feature, together with the features it builds on:
 * paths, environment, kubeconfig and child processes.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterKubeconfigMainFeature } from "#kube/connection/main/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import * as runHelm from "./run-helm.ts";

/** Runs helm, also for a cluster. */
export const helmProgramFeature = getFeature({
  id: "helm-program",
  // Registers the injectables that the module exports, the integrity check as well as the runner.
  register: (di) => registerInjectablesFromModules(di, [runHelm]),
  dependencies: [
    clusterKubeconfigMainFeature,
    appPathsFeature,
    clusterCommonFeature,
    environmentVariablesMainFeature,
    execMainFeature,
  ],
});
