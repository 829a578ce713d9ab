/*
 * Declares lookups of pods by node, owner, priority class and namespace, all over the one pod
 * store. Each declaration names its parameters and stores, and its find function gets the stores
 * as a list and the parameters as an object.
 */
import { createStoreIndex, getItemsByNamespace } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { type Pod, podStoreInjectionToken } from "./pod.ts";

/**
 * A pod without a priority class has the key "", as the getter turns an absent name into an empty
 * text.
 */
const getPodsByPriorityClass = createStoreIndex((pod: Pod) => [pod.getPriorityClassName()]);

export const podsByNode = declareIndex({
  id: "pods-by-node",
  names: ["node"],
  stores: [podStoreInjectionToken],
  find: ([pods], { node }) => pods.getPodsByNode(node),
});

export const podsByNodeInjectionToken = podsByNode.injectionToken;
export const podsByNodeForInjectionToken = podsByNode.forInjectionToken;

export const podsByOwnerId = declareIndex({
  id: "pods-by-owner-id",
  names: ["ownerId", "namespace"],
  stores: [podStoreInjectionToken],
  find: ([pods], { ownerId }) => pods.getPodsByOwnerId(ownerId),
});

export const podsByOwnerIdInjectionToken = podsByOwnerId.injectionToken;
export const podsByOwnerIdForInjectionToken = podsByOwnerId.forInjectionToken;

/** Nothing until the pods are loaded. */
export const podsByPriorityClass = declareIndex({
  id: "pods-by-priority-class",
  names: ["priorityClass"],
  stores: [podStoreInjectionToken],
  // An incomplete store could give too short a list, so undefined keeps "not loaded yet" apart
  // from a class that no pod uses.
  find: ([pods], { priorityClass }) =>
    pods.isComplete ? getPodsByPriorityClass(pods, priorityClass) : undefined,
});

export const podsByPriorityClassForInjectionToken = podsByPriorityClass.forInjectionToken;

export const podsInNamespace = declareIndex({
  id: "pods-in-namespace",
  names: ["namespace"],
  stores: [podStoreInjectionToken],
  find: ([pods], { namespace }) => getItemsByNamespace(pods, namespace),
});

export const podsInNamespaceForInjectionToken = podsInNamespace.forInjectionToken;
