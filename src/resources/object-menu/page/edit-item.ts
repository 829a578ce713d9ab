import { getInjectable } from "#core/container/injectable.ts";
import { EditIcon } from "#ui/components/icons/named-icons.tsx";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import { showEditResourceTabInjectionToken } from "#workspace/edit-resource/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "../contracts.ts";
import { isInCluster } from "./synthetic-objects.ts";

/** Opens an object's YAML in the dock. */
export const editKubeObjectMenuItemInjectable = getInjectable({
  id: "edit-kube-object-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const { clusterId } = place;
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);

    return (object) =>
      isInCluster(object)
        ? {
            id: "edit-kube-object",
            kind: "action",
            labelText: "Edit",
            Icon: EditIcon,
            orderNumber: 1_000,
            onClick: async () => {
              const { kind, selfLink } = object;
              const dockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
              const showTab = await di.inject(showEditResourceTabInjectionToken, dockId);

              void showTab({ kind, name: object.getName(), selfLink, clusterId });
              await leaveDetails(object);
            },
          }
        : [];
  },
});
