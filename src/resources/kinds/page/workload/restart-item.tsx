/*
 * Adds a "Restart" action to the menu of stateful sets, daemon sets and deployments. A click asks
 * for confirmation first, and only the confirmed action sends a patch to the cluster the menu
 * belongs to. The patch touches the pod template alone, so replacing the pods is left to the
 * controller.
 */
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toPatchHeader } from "#kube/api/paths.ts";
import { apiKubePatchInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { isDaemonSet } from "#kube/kinds/daemon-set/daemon-set.ts";
import { isDeployment } from "#kube/kinds/deployment/deployment.ts";
import { isStatefulSet } from "#kube/kinds/stateful-set/stateful-set.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { AutoRenewIcon } from "#ui/components/icons/named-icons.tsx";

/** With another annotation, the template of the pods is a new one, and so its controller replaces them. */
const getRestartPatch = (uid: string) => {
  // The time only has to differ from the one of the previous restart. It is the same annotation
  // that kubectl sets for a rollout restart.
  const annotations = { "kubectl.kubernetes.io/restartedAt": new Date().toISOString() };

  // With the uid in the patch, the API server refuses it if the object has meanwhile been deleted
  // and created again under the same name.
  return { metadata: { uid }, spec: { template: { metadata: { annotations } } } };
};

export const restartMenuItemInjectable = getInjectable({
  id: "restart-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const patch = di.inject(apiKubePatchInjectionToken, clusterId);
    const runConfirmedAction = di.inject(runConfirmedActionInjectionToken);

    const restart = (object: KubeObject) => {
      const { kind, selfLink } = object;
      const name = object.getName();

      return runConfirmedAction({
        clusterId,
        object,
        labelOk: "Restart",
        question: () => (
          <>
            Are you sure you want to restart {kind} <b>{name}</b>?
          </>
        ),
        // The patch is built here and not before the question, so the annotation bears the time of
        // the confirmation. As a strategic merge it adds to the template's annotations and leaves
        // the others as they are.
        run: () =>
          patch({
            path: selfLink,
            data: getRestartPatch(object.metadata.uid),
            init: { headers: { "content-type": toPatchHeader("strategic") } },
          }),
        failure: { action: `restart ${kind}`, name },
      });
    };

    // For other kinds the empty array stands for no item at all.
    return (object) =>
      isStatefulSet(object) || isDaemonSet(object) || isDeployment(object)
        ? {
            id: "restart-kube-object",
            kind: "action",
            labelText: "Restart",
            Icon: AutoRenewIcon,
            orderNumber: 200,
            onClick: () => restart(object),
          }
        : [];
  },
});
