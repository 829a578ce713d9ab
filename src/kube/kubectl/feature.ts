/*
 * Groups the kubectl injectables into two features, so that a process can register running kubectl
 * by version without the part that knows clusters; the cluster feature builds on the other and
 * brings it along as a dependency.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import * as clusterKubectl from "./cluster-kubectl.ts";
import * as kubectl from "./kubectl.ts";

/** Runs the kubectl of any version. */
export const kubectlFeature = getFeature({
  id: "kubectl",
  register: (di) => registerInjectablesFromModules(di, [kubectl]),
  dependencies: [appPathsFeature, varsFeature],
});

/** Runs kubectl against a cluster. */
export const clusterKubectlFeature = getFeature({
  id: "cluster-kubectl",
  register: (di) => registerInjectablesFromModules(di, [clusterKubectl]),
  dependencies: [clusterCommonFeature, kubectlFeature],
});
