/*
 * Adds a "Scale" action for stateful sets, deployments and replica sets. A click starts reading
 * the object's scale and opens the modal at the same time, handing it the promise of the numbers.
 * The reading is repeated until it succeeds or the modal is closed, and closing aborts it.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { backoffCallerInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { Scale } from "#kube/api/requests.ts";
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

/** In milliseconds, before a cluster that didn't answer is asked again. */
const pause = 2_000;

export const scaleMenuItemInjectable = getInjectable({
  id: "scale-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);
    const openModal = di.inject(openScaleModalInjectable);
    const showError = di.inject(showErrorNotificationInjectionToken);
    const callWithBackoff = di.inject(backoffCallerInjectionToken);

    /** Asks until there is an answer, since any other number would be wrong. */
    const getReplicas = async (object: KubeObject, signal: AbortSignal): Promise<Replicas> => {
      // A scaleFactor of 1 keeps the pause at two seconds instead of letting it grow, and the
      // number of attempts is practically unlimited. So the signal is what ends the asking when
      // the cluster doesn't answer.
      const answer = await callWithBackoff(() => get({ path: `${object.selfLink}/scale` }), {
        signal,
        initialTimeout: pause,
        scaleFactor: 1,
        maxAttempts: Number.MAX_SAFE_INTEGER,
        // Only the attempt numbered 1 is reported. Otherwise an unreachable cluster would bring a
        // new notification every two seconds.
        onIntermediateError: (error, attempt) => {
          if (attempt === 1) {
            showError(`Failed to retrieve current replicas: ${formatUnknownError(error)}`, {
              clusterId,
            });
          }
        },
      });
      const { spec, status } = unwrapResult(answer) as Scale;
      // The status tells how many replicas exist, the spec how many are asked for. A spec of 5
      // with a status of 3 gives { current: 3, wanted: 5 }. Without a status the current number is
      // 0, and without a number in the spec the wanted one equals the current.
      const current = status?.replicas ?? 0;

      return { current, wanted: spec?.replicas ?? current };
    };

    // The dialog comes at once: later, it would take the keyboard from whatever the user does by then.
    const scale = async (object: KubeObject) => {
      // One controller for each opening, so closing one modal doesn't stop the reading for
      // another.
      const closing = new AbortController();
      const replicas = getReplicas(object, closing.signal);
      // Nobody needs it once the dialog is closed.
      replicas.catch(noop);
      // Waits until the modal is closed. Aborting before that would leave it without its numbers.
      await openModal({ clusterId, object, replicas });
      closing.abort();
    };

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
