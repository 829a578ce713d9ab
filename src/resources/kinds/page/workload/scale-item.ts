import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { apiKubeGetInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { isDeployment } from "#kube/kinds/deployment/deployment.ts";
import { isReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import { isStatefulSet } from "#kube/kinds/stateful-set/stateful-set.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { OpenWithIcon } from "#ui/components/icons/named-icons.tsx";
import { openScaleModalInjectable, type Replicas } from "./scale-modal.tsx";

type Scale = {
  readonly spec?: { readonly replicas?: number };
  readonly status?: { readonly replicas?: number };
};

export const scaleMenuItemInjectable = getInjectable({
  id: "scale-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);
    const openModal = di.inject(openScaleModalInjectable);
    const showError = di.inject(showErrorNotificationInjectionToken);

    const getReplicas = async (object: KubeObject): Promise<Replicas> => {
      const answer = await get({ path: `${object.selfLink}/scale` });

      if (answer.isOk) {
        const { spec, status } = answer.value as Scale;
        const current = status?.replicas ?? 0;

        return { current, wanted: spec?.replicas ?? current };
      }

      showError(
        `Failed to retrieve current replicas, defaulting to 0: ${formatUnknownError(answer.error)}`,
      );

      return { current: 0, wanted: 0 };
    };

    // The dialog comes at once: later, it would take the keyboard from whatever the user does by then.
    const scale = (object: KubeObject) =>
      openModal({ clusterId, object, replicas: getReplicas(object) });

    return (object) =>
      isStatefulSet(object) || isDeployment(object) || isReplicaSet(object)
        ? {
            id: "scale-kube-object",
            kind: "action",
            labelText: "Scale",
            Icon: OpenWithIcon,
            orderNumber: 100,
            onClick: () => scale(object),
          }
        : [];
  },
});
