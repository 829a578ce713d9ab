import {
  createStoreIndex,
  getItemsByNamespace,
  getItemsByOwnerId,
} from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { type Pod, podStoreInjectionToken } from "./pod.ts";

const getPodsByNode = createStoreIndex((pod: Pod) => [pod.getNodeName()]);
const getPodsByPriorityClass = createStoreIndex((pod: Pod) => [pod.getPriorityClassName()]);

export const podsByNode = declareIndex({
  id: "pods-by-node",
  names: ["node"],
  stores: [podStoreInjectionToken],
  find: ([pods], { node }) => getPodsByNode(pods, node),
});

export const podsByNodeInjectionToken = podsByNode.injectionToken;
export const podsByNodeForInjectionToken = podsByNode.forInjectionToken;

export const podsByOwnerId = declareIndex({
  id: "pods-by-owner-id",
  names: ["ownerId", "namespace"],
  stores: [podStoreInjectionToken],
  find: ([pods], { ownerId }) => getItemsByOwnerId(pods, ownerId),
});

export const podsByOwnerIdInjectionToken = podsByOwnerId.injectionToken;
export const podsByOwnerIdForInjectionToken = podsByOwnerId.forInjectionToken;

/** Nothing until the pods are loaded. */
export const podsByPriorityClass = declareIndex({
  id: "pods-by-priority-class",
  names: ["priorityClass"],
  stores: [podStoreInjectionToken],
  find: ([pods], { priorityClass }) =>
    pods.isLoaded ? getPodsByPriorityClass(pods, priorityClass) : undefined,
});

export const podsByPriorityClassForInjectionToken = podsByPriorityClass.forInjectionToken;

export const podsInNamespace = declareIndex({
  id: "pods-in-namespace",
  names: ["namespace"],
  stores: [podStoreInjectionToken],
  find: ([pods], { namespace }) => getItemsByNamespace(pods, namespace),
});

export const podsInNamespaceForInjectionToken = podsInNamespace.forInjectionToken;
