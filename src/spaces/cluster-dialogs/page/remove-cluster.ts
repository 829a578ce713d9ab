import { computed, observable, runInAction } from "mobx";
import { deleteSpaceClusterInjectionToken } from "#account/platform/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { disconnectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { refreshSpacesClustersChannel } from "#spaces/catalog/contracts.ts";
import { openRemoveClusterDialogInjectionToken } from "../contracts.ts";

type RemoveClusterDialogState = {
  readonly visible: boolean;
  readonly spaceName: string;
  readonly spaceTitle: string;
  readonly clusterId: string;
  readonly clusterName: string;
  readonly isRemoving: boolean;
  readonly wasRemoved: boolean;
};

const closed: RemoveClusterDialogState = {
  visible: false,
  spaceName: "",
  spaceTitle: "",
  clusterId: "",
  clusterName: "",
  isRemoving: false,
  wasRemoved: false,
};

export const removeClusterDialogStateInjectable = make(
  "remove-cluster-from-space-dialog-state",
  () => observable.box(closed, { deep: false }),
);

export const isRemovingDisabledInjectable = make(
  "remove-cluster-from-space-remove-disabled",
  (di) => {
    const state = di.inject(removeClusterDialogStateInjectable);

    return computed(() => state.get().isRemoving || state.get().wasRemoved);
  },
);

export const openRemoveClusterDialogInjectable = provide(
  openRemoveClusterDialogInjectionToken,
  (di) => {
    const state = di.inject(removeClusterDialogStateInjectable);

    return (cluster) => runInAction(() => state.set({ ...closed, ...cluster, visible: true }));
  },
);

export const closeRemoveClusterDialogInjectable = make(
  "close-remove-cluster-from-space-dialog",
  (di) => {
    const state = di.inject(removeClusterDialogStateInjectable);

    return () => runInAction(() => state.set(closed));
  },
);

export const removeClusterFromSpaceInjectable = make("remove-cluster-from-space", (di) => {
  const state = di.inject(removeClusterDialogStateInjectable);
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  return async (): Promise<void> => {
    const { spaceName, clusterId } = state.get();

    const update = (change: Partial<RemoveClusterDialogState>) =>
      runInAction(
        () => state.get().clusterId === clusterId && state.set({ ...state.get(), ...change }),
      );
    update({ isRemoving: true });

    try {
      await di.inject(deleteSpaceClusterInjectionToken)({ spaceName, clusterId });
      update({ isRemoving: false, wasRemoved: true });
      await (await di.inject(disconnectClusterInjectionToken))(clusterId);
      sendMessage(refreshSpacesClustersChannel);
    } catch (error) {
      update({ isRemoving: false });
      showError?.(error, "Removing the cluster failed");
    }
  };
});
