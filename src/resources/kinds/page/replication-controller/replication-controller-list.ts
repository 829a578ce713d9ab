/*
 * Sets up the list of ReplicationControllers from their class and store, with columns for the
 * three replica counts and the images.
 */
import {
  ReplicationController,
  replicationControllerStoreInjectionToken,
} from "#kube/kinds/replication-controller/replication-controller.ts";
import { replicationControllersTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The getters are the same ones that the details use, so the table and the details show the same
 * numbers.
 */
export const replicationControllerBunch = getKindList({
  id: replicationControllersTableKind,
  kindClass: ReplicationController,
  storeInjectionToken: replicationControllerStoreInjectionToken,
  columns: [
    ["Desired", 80, (controller) => controller.getDesiredReplicas()],
    ["Current", 80, (controller) => controller.getCurrentReplicas()],
    ["Ready", 80, (controller) => controller.getCurrentReadyReplicas()],
    ["Images", 220, (controller) => controller.getImages()],
  ],
});

/**
 * The id and the token let others refer to the table and extend it.
 */
export const replicationControllerTableId = replicationControllerBunch.kind;
export const replicationControllerColumnInjectionToken =
  replicationControllerBunch.contributables.columnInjectionToken;
