/*
 * Puts main's work on kubeconfigs together as three features: watching the files, reading and
 * changing them on request, and turning their contexts into entities of the catalog. The last
 * depends on the first, for its entities follow what is discovered, and on the feature for
 * deleting. The one for requests depends on neither, so it can be used where nothing is watched.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { kubernetesClusterContextFeature } from "#kube/clusters/entities/feature.ts";
import { entitySourceAutoDiscoveredFeature } from "#kube/clusters/entities/main/feature.ts";
import { deletingClusterMainFeature } from "#kube/kubeconfigs/deleting/main/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { clusterKubeconfigFeature, localKubernetesClusterContextsFeature } from "../feature.ts";
import * as entities from "./entities.ts";
import * as kubeconfigFiles from "./kubeconfig-files.ts";
import * as readKubeconfigFile from "./read-kubeconfig-file.ts";
import * as syncKubeconfigs from "./sync-kubeconfigs.ts";
import * as watchKubeconfigs from "./watch-kubeconfigs.ts";

/** Watches the kubeconfigs that the user has named. */
export const kubeConfigSyncManagerFeature = getFeature({
  id: "kube-config-sync-manager",
  register: (di) =>
    registerInjectablesFromModules(di, [readKubeconfigFile, watchKubeconfigs, syncKubeconfigs]),
  dependencies: [
    applicationFeature,
    appPathsFeature,
    fsFeature,
    loggerFeature,
    userPreferencesFeature,
    utilityFeature,
    withAutoDisposeFeature,
  ],
});

/** Reads and changes kubeconfigs, for windows too. */
export const clusterKubeconfigFilesFeature = getFeature({
  id: "cluster-kubeconfig-files",
  // These are the implementations of shared functions that `clusterKubeconfigFeature` declares,
  // hence that dependency. A window registers the declarations alone.
  register: (di) => registerInjectablesFromModules(di, [kubeconfigFiles]),
  dependencies: [clusterKubeconfigFeature, fsFeature],
});

/** Puts the contexts of these kubeconfigs into the catalog. */
export const entitySourceLocalKubernetesClusterContextsFeature = getFeature({
  id: "entity-source-local-kubernetes-cluster-contexts-feature",
  // The module holds both sources, that of the folder and that of its children. The second injects
  // the set of clusters being deleted, which `deletingClusterMainFeature` provides.
  register: (di) => registerInjectablesFromModules(di, [entities]),
  dependencies: [
    localKubernetesClusterContextsFeature,
    kubernetesClusterContextFeature,
    entitySourceAutoDiscoveredFeature,
    kubeConfigSyncManagerFeature,
    deletingClusterMainFeature,
  ],
});
