import { observable, runInAction } from "mobx";
import { createSpaceClusterInjectionToken } from "#account/platform/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  type ClusterConnectRegion,
  refreshSpacesClustersChannel,
} from "#spaces/catalog/contracts.ts";
import {
  openAddClusterDialogInjectionToken,
  openInstallCommandDialogInjectionToken,
} from "../contracts.ts";
import { getAgentInstallCommandInjectable } from "./install-command.ts";

export type AddClusterDialogState = {
  readonly isVisible: boolean;
  readonly selectedSpaceName?: string;
  /** Whether the cluster is in the space. Its agent has yet to be installed then. */
  readonly spaceWasCreated: boolean;
  readonly installCommand?: string;
  /** That of a cluster which was there before, and whose agent isn't connected. */
  readonly clusterName?: string;
};

const closed: AddClusterDialogState = { isVisible: false, spaceWasCreated: false };

export const addClusterDialogStateInjectable = make("add-cluster-to-space-dialog-state", () =>
  observable.box(closed, { deep: false }),
);

export const openAddClusterDialogInjectable = provide(openAddClusterDialogInjectionToken, (di) => {
  const state = di.inject(addClusterDialogStateInjectable);

  return (selectedSpaceName) =>
    runInAction(() => state.set({ isVisible: true, selectedSpaceName, spaceWasCreated: false }));
});

export const closeAddClusterDialogInjectable = make("close-add-cluster-to-space-dialog", (di) => {
  const state = di.inject(addClusterDialogStateInjectable);

  return () => runInAction(() => state.set(closed));
});

/** Shows the command once it is there, unless the user has closed the dialog meanwhile. */
export const showCommandInjectable = make("show-agent-install-command", (di) => {
  const state = di.inject(addClusterDialogStateInjectable);
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);

  return async (spaceName: string, clusterId: string) => {
    const shown = state.get();

    try {
      const installCommand = await di.inject(getAgentInstallCommandInjectable)({
        spaceName,
        clusterId,
      });
      runInAction(() => state.get() === shown && state.set({ ...shown, installCommand }));
    } catch (error) {
      showError?.(error, "There is no command to install the agent");
    }
  };
});

export const openInstallCommandDialogInjectable = provide(
  openInstallCommandDialogInjectionToken,
  (di) =>
    async ({ spaceName, clusterId, clusterName }) => {
      const state = di.inject(addClusterDialogStateInjectable);
      runInAction(() =>
        state.set({
          isVisible: true,
          selectedSpaceName: spaceName,
          spaceWasCreated: true,
          clusterName,
        }),
      );
      await di.inject(showCommandInjectable)(spaceName, clusterId);
    },
);

export const addClusterToSpaceInjectable = make("add-cluster-to-space", (di) => {
  const state = di.inject(addClusterDialogStateInjectable);
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  return async (clusterName: string, region: ClusterConnectRegion): Promise<void> => {
    const asked = state.get();
    const { selectedSpaceName: spaceName = "" } = asked;

    try {
      const { id } = await di.inject(createSpaceClusterInjectionToken)({
        clusterName,
        description: clusterName,
        region,
        spaceName,
      });
      sendMessage(refreshSpacesClustersChannel);

      // The dialog may be about another cluster by now, whose agent must not be this one's.
      if (state.get() === asked) {
        runInAction(() => state.set({ ...asked, spaceWasCreated: true }));
        await di.inject(showCommandInjectable)(spaceName, id);
      }
    } catch (error) {
      showError?.(error, "Adding the cluster failed");
    }
  };
});
