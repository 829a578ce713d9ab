import type { KubeObject } from "#kube/api/kube-object.ts";
import { getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { replicaSetStoreInjectionToken } from "./replica-set.ts";

/** The revision of a deployment that it has, or that one of its replica sets is. */
export const getRevision = ({ metadata }: KubeObject): number =>
  Number(metadata.annotations?.["deployment.kubernetes.io/revision"] ?? 0);

/** The revisions of a deployment or a rollout. */
export const replicaSetsByOwnerId = declareIndex({
  id: "replica-sets-by-owner-id",
  names: ["ownerId", "namespace"],
  stores: [replicaSetStoreInjectionToken],
  find: ([replicaSets], { ownerId }) => getItemsByOwnerId(replicaSets, ownerId),
});

export const replicaSetsByOwnerIdInjectionToken = replicaSetsByOwnerId.injectionToken;
export const replicaSetsByOwnerIdForInjectionToken = replicaSetsByOwnerId.forInjectionToken;
