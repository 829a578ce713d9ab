/*
 * Contributes the Delete item to the menus of objects. A click first asks for confirmation, the
 * confirmed action then sends the delete request, and the details are left only once that action
 * reports success. What belongs to the cluster is injected once per instance, while the object
 * comes with each call of the returned factory.
 */
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { getDeleteOptions } from "#kube/api/preconditions.ts";
import { isInCluster } from "#kube/api/synthetic-objects.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { apiKubeDeleteInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import { DeleteIcon } from "#ui/components/icons/named-icons.tsx";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "../contracts.ts";

export const deleteKubeObjectMenuItemInjectable = getInjectable({
  id: "delete-kube-object-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const { clusterId } = place;
    const clusterName = di.inject(clusterDisplayNameInjectionToken, clusterId);
    const sendDelete = di.inject(apiKubeDeleteInjectionToken, clusterId);
    const runConfirmedAction = di.inject(runConfirmedActionInjectionToken);

    const remove = async (object: KubeObject) => {
      const { kind, selfLink } = object;
      const isDone = await runConfirmedAction({
        clusterId,
        object,
        labelOk: "Remove",
        isDestructive: true,
        // Reads the cluster's name when the question is drawn, not when the menu item is made, so
        // a rename in between is shown.
        question: () => (
          <>
            Are you sure you would like to remove the {kind} <b>{object.getName()}</b> from{" "}
            <b>{clusterName.get()}</b>?
          </>
        ),
        // Passed on as a function, so that building the question sends nothing. The uid goes with
        // the request because the path alone would also fit a later object of the same name.
        run: () =>
          sendDelete({
            path: selfLink,
            // The object stays until all that it owns is gone.
            data: getDeleteOptions(object.metadata.uid, "Foreground"),
          }),
        failure: { action: `remove ${kind}`, name: object.getScopedName() },
      });

      // Otherwise the details stay open, since the object was not removed.
      if (isDone) {
        await di.inject(leaveDetailsInjectionToken, place)(object);
      }
    };

    // The empty list means no Delete for objects that do not exist in the cluster.
    return (object) =>
      isInCluster(object)
        ? {
            id: "delete-kube-object",
            kind: "action",
            labelText: "Delete",
            Icon: DeleteIcon,
            orderNumber: 1_000,
            onClick: () => remove(object),
          }
        : [];
  },
});
