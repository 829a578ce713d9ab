/*
 * Adds an "Evict" action to the menu of pods. The dependencies are resolved once for the place of
 * the menu, and the function returned is then asked about an object. A click leads to evict, which
 * hands the question, the eviction itself and the failure text to the confirmed action runner.
 * When that reports success, the details are left.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { isPod, type Pod } from "#kube/kinds/pod/pod.ts";
import { evictPodInjectionToken } from "#kube/kinds/pod/pod-actions.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "#resources/object-menu/contracts.ts";
import { DeleteSweepIcon } from "#ui/components/icons/named-icons.tsx";

export const podEvictMenuItemInjectable = getInjectable({
  id: "pod-evict-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const { clusterId } = place;
    const clusterName = di.inject(clusterDisplayNameInjectionToken, clusterId);
    const evictPod = di.inject(evictPodInjectionToken, clusterId);
    const runConfirmedAction = di.inject(runConfirmedActionInjectionToken);

    const evict = async (pod: Pod) => {
      // Read up front, so the question and the failure text name the same pod.
      const name = pod.getScopedName();
      const isDone = await runConfirmedAction({
        clusterId,
        object: pod,
        labelOk: "Evict Pod",
        // The cluster name is read when the question is rendered, not when the menu item is made,
        // so a name changed in between is shown as it is by then.
        question: () => (
          <>
            Evict <b>{name}</b> from <b>{clusterName.get()}</b>?
          </>
        ),
        run: () => evictPod(getResourceDescriptor(pod)),
        failure: { action: "evict Pod", name },
      });

      // Details stay open if the action didn't get done.
      if (isDone) {
        await di.inject(leaveDetailsInjectionToken, place)(pod);
      }
    };

    // The menu may ask about objects of other kinds: those get an empty list, meaning no item.
    return (object) =>
      isPod(object)
        ? {
            id: "evict-pod",
            kind: "action",
            labelText: "Evict",
            Icon: DeleteSweepIcon,
            orderNumber: 100,
            onClick: () => evict(object),
          }
        : [];
  },
});
