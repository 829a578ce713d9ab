import { getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { replicaSetStoreInjectionToken } from "./replica-set.ts";

/** The revisions of a deployment or a rollout. */
export const replicaSetsByOwnerId = declareIndex({
  id: "replica-sets-by-owner-id",
  names: ["ownerId", "namespace"],
  stores: [replicaSetStoreInjectionToken],
  find: ([replicaSets], { ownerId }) => getItemsByOwnerId(replicaSets, ownerId),
});

export const replicaSetsByOwnerIdInjectionToken = replicaSetsByOwnerId.injectionToken;
export const replicaSetsByOwnerIdForInjectionToken = replicaSetsByOwnerId.forInjectionToken;
