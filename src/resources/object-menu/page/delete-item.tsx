import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { apiKubeDeleteInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { DeleteIcon } from "#ui/components/icons/named-icons.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
  showActionFailureInjectionToken,
} from "../contracts.ts";
import { isInCluster } from "./synthetic-objects.ts";

export const deleteKubeObjectMenuItemInjectable = getInjectable({
  id: "delete-kube-object-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const { clusterId } = place;
    const confirm = di.inject(confirmInjectionToken);
    const sendDelete = di.inject(apiKubeDeleteInjectionToken, clusterId);
    const showFailure = di.inject(showActionFailureInjectionToken);
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);

    const remove = async (object: KubeObject) => {
      const isConfirmed = await confirm({
        labelOk: "Remove",
        message: () => <Question clusterId={clusterId} object={object} />,
      });

      if (!isConfirmed) {
        return;
      }

      const deleted = await sendDelete({
        path: object.selfLink,
        // The object stays until all that it owns is gone.
        query: [["propagationPolicy", "Foreground"]],
      });

      if (deleted.isOk) {
        await leaveDetails(object);
      } else {
        showFailure(`remove ${object.kind}`, object.getScopedName(), deleted.error);
      }
    };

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

const Question = observer(
  ({ clusterId, object }: { readonly clusterId: string; readonly object: KubeObject }) => (
    <P>
      Are you sure you would like to remove the {object.kind} <b>{object.getScopedName()}</b> from{" "}
      <b>{useInject(clusterDisplayNameInjectionToken, clusterId).get()}</b>?
    </P>
  ),
);
