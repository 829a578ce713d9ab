/*
 * Declares two features that don't depend on each other: one to ask about kubeconfigs and change
 * them, one to declare their entities for the catalog. Main's own features build on both, and add
 * the implementations and the sources of entities.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import {
  readKubeconfigContextsInjectable,
  removeContextFromKubeconfigInjectable,
} from "./contracts.ts";
import {
  localKubeconfigEntityDeclarationInjectable,
  unreadableKubeconfigEntityDeclarationInjectable,
} from "./declaration.ts";
import { getClusterApiUrlInjectable, readApiUrlInjectable } from "./files.ts";

/** Tells what kubeconfigs say. */
export const clusterKubeconfigFeature = getFeature({
  id: "cluster-kubeconfig",
  // Three of these are shared functions, which main implements in a feature of its own.
  // `getClusterApiUrlInjectable` is built on one of them.
  register: (di) =>
    di.register(
      getClusterApiUrlInjectable,
      readApiUrlInjectable,
      readKubeconfigContextsInjectable,
      removeContextFromKubeconfigInjectable,
    ),
  dependencies: [clusterCommonFeature],
});

/** The folder of the clusters that kubeconfigs on the user's disk name. */
export const localKubernetesClusterContextsFeature = getFeature({
  id: "local-kubernetes-cluster-contexts",
  register: (di) =>
    di.register(
      localKubeconfigEntityDeclarationInjectable,
      unreadableKubeconfigEntityDeclarationInjectable,
    ),
  dependencies: [entityAggregatorFeature],
});
