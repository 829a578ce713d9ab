/*
 * Holds the state and the requests behind the window's scale dialog, along with the menu item that
 * opens it. A click reads the current number of replicas from the scale subresource, then fills
 * the two shared boxes, and the filled state is what makes the dialog appear. The requests are
 * kept for each cluster, while the boxes and the upper limit exist once and serve one dialog at a
 * time.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toPatchHeader } from "#kube/api/paths.ts";
import {
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
import { isDeployment } from "#kube/kinds/deployment/deployment.ts";
import { isReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import { isStatefulSet } from "#kube/kinds/stateful-set/stateful-set.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { OpenWithIcon } from "#ui/components/icons/named-icons.tsx";

/**
 * Keyed by cluster id: asking again with the same id gives the same instance.
 */
const ofCluster = getKeyedSingletonLifecycle<string>();

/**
 * A snapshot taken at the opening, which the limit and the dialog both rely on.
 */
export type Scaling = {
  readonly clusterId: string;
  readonly object: KubeObject;
  readonly currentReplicas: number;
};

/** What the window's dialog scales. Nothing while it is closed. */
export const scaleDialogStateInjectable = getInjectable({
  id: "scale-dialog-state",
  // Not deep, so MobX watches only the replacement of the whole scaling and keeps the very object
  // that was set. Changing a field inside it would notify nobody.
  instantiate: () => observable.box<Scaling | undefined>(undefined, { deep: false }),
});

/**
 * Kept apart from the scaling, so that moving the slider doesn't replace what is being scaled.
 */
export const scaleDialogDesiredReplicasStateInjectable = getInjectable({
  id: "scale-dialog-desired-state",
  instantiate: () => observable.box(0),
});

export const scaleMaxInjectable = getInjectable({
  id: "scale-max",
  instantiate: (di) => {
    const state = di.inject(scaleDialogStateInjectable);

    // At least 100, otherwise twice the current number: 30 replicas give 100, and 80 give 160.
    // While the dialog is closed there is no scaling, which counts as 0 and gives 100. The limit
    // depends on the current number, so it doesn't move while the user chooses.
    return computed(() => Math.max(100, 2 * (state.get()?.currentReplicas ?? 0)));
  },
});

export const requestCurrentReplicasInjectable = getInjectable({
  id: "request-current-replicas",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const get = di.inject(apiKubeGetInjectionToken, clusterId);

    // Only a successful answer is mapped to a number, and a failure passes through as it is for
    // the caller to report. A scale without a status or without replicas in it counts as 0.
    return async (selfLink: string) =>
      result.map(
        await get({ path: `${selfLink}/scale` }),
        (scale) =>
          (scale as { readonly status?: { readonly replicas?: number } }).status?.replicas ?? 0,
      );
  },
});

export const scaleKubeObjectInjectable = getInjectable({
  id: "scale-kube-object",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const patch = di.inject(apiKubePatchInjectionToken, clusterId);

    // Changes the number through the scale subresource and leaves the rest of the object alone.
    // The result goes back to the caller, who decides what a failure means.
    return (selfLink: string, replicas: number) =>
      patch({
        path: `${selfLink}/scale`,
        data: { apiVersion: "autoscaling/v1", kind: "Scale", spec: { replicas } },
        init: { headers: { "content-type": toPatchHeader("strategic") } },
      });
  },
});

export const openScaleDialogInjectable = getInjectable({
  id: "open-scale-dialog",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => {
    const requestCurrentReplicas = di.inject(requestCurrentReplicasInjectable, clusterId);
    const state = di.inject(scaleDialogStateInjectable);
    const desiredReplicas = di.inject(scaleDialogDesiredReplicasStateInjectable);
    const showError = di.inject(showErrorNotificationInjectionToken);

    return async (object: KubeObject) => {
      // The dialog isn't there yet during this wait, since the state is set only afterwards.
      const requested = await requestCurrentReplicas(object.selfLink);

      if (!requested.isOk) {
        showError(
          `Failed to retrieve current replicas, defaulting to 0: ${formatUnknownError(requested.error)}`,
        );
      }

      const currentReplicas = requested.isOk ? requested.value : 0;

      // Both boxes change in one action, so observers react once, to the pair. Otherwise the
      // dialog could be drawn for the new object with the desired number left from the one before.
      runInAction(() => {
        state.set({ clusterId, object, currentReplicas });
        desiredReplicas.set(currentReplicas);
      });
    };
  },
});

export const scaleMenuItemInjectable = getInjectable({
  id: "scale-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const openDialog = di.inject(openScaleDialogInjectable, clusterId);

    // The kinds listed here are those the item is offered for. Any other object gets an empty
    // array, which means no item.
    return (object) =>
      isStatefulSet(object) || isDeployment(object) || isReplicaSet(object)
        ? {
            id: "scale-kube-object",
            kind: "action",
            labelText: "Scale",
            Icon: OpenWithIcon,
            orderNumber: 100,
            onClick: () => openDialog(object),
          }
        : [];
  },
});
