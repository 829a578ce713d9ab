/*
 * Opens tabs with logs, for a single pod or for a workload, and adds the "Logs" items to the menus
 * of such objects. A click in a menu looks up the dock of the cluster, gets the function that
 * shows logs in that dock, and then leaves the details. Both of these functions end in the same
 * helper, which stores what the tab is about before it pushes the tab, so the tab finds its data
 * in place.
 */
import { runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { isPod } from "#kube/kinds/pod/pod.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "#resources/object-menu/contracts.ts";
import { getContainerMenuItems } from "#terminal/container-menu/contracts.ts";
import { SubjectIcon } from "#ui/components/icons/named-icons.tsx";
import { allSelectedOptionValue } from "#ui/components/select/options.ts";
import {
  clusterScopedDockIdInjectionToken,
  pushTabInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  type LogsTab,
  type PodOfLogs,
  podLogsDockTabType,
  showPodLogsTabInjectionToken,
  showWorkloadLogsTabInjectionToken,
  type WorkloadOfLogs,
} from "../contracts.ts";
import { persistedLogsTab } from "./tab-data.ts";

/**
 * Without a container name, the stored selection is left as it is.
 */
const openTab = async (
  di: Di,
  dockId: string,
  title: string,
  data: LogsTab,
  containerName?: string,
) => {
  // A new random id each time, so showing the same pod twice opens two tabs with separate data.
  const tab = { dockId, tabId: di.inject(getRandomIdInjectionToken)() };
  const persisted = di.inject(persistedLogsTab.data, tab);
  // Both stored values must be loaded before they can be set.
  const [staticData, selected] = await Promise.all([
    persisted.staticData.promise(),
    persisted.selected.promise(),
  ]);

  // One action, so that observers never see the new pod together with the old selection.
  runInAction(() => {
    staticData.set(data);

    if (containerName !== undefined) {
      selected.set({
        selectedPodIds: [allSelectedOptionValue],
        selectedContainers: [containerName],
      });
    }
  });

  (await di.inject(pushTabInjectionToken, dockId))({
    id: tab.tabId,
    type: podLogsDockTabType,
    title,
  });

  return tab;
};

/**
 * Keyed by the id of the dock, so each dock has its own function for showing logs.
 */
const lifecycle = getKeyedSingletonLifecycle<string>();

export const showPodLogsTabInjectable = getInjectable({
  id: "show-pod-logs-tab",
  injectionToken: showPodLogsTabInjectionToken,
  lifecycle,
  instantiate:
    async (di, dockId: string) =>
    ({ clusterId, namespace, podName, containerName }: PodOfLogs) =>
      openTab(
        di,
        dockId,
        `Pod ${podName}`,
        { clusterId, namespace, podsFor: { kind: "single", ref: { name: podName } } },
        containerName,
      ),
});

export const showWorkloadLogsTabInjectable = getInjectable({
  id: "show-workload-logs-tab",
  injectionToken: showWorkloadLogsTabInjectionToken,
  lifecycle,
  // The owner is stored by kind and name, not as the object itself, and its pods are looked up
  // from these.
  instantiate:
    async (di, dockId: string) =>
    ({ clusterId, workload }: WorkloadOfLogs) =>
      openTab(di, dockId, `${workload.kind} ${workload.getName()}`, {
        clusterId,
        namespace: workload.getNs() ?? "default",
        podsFor: { kind: "owned", ref: { kind: workload.kind, name: workload.getName() } },
      }),
});

const workloadKinds = ["ReplicaSet", "StatefulSet", "DaemonSet", "Deployment", "Job"];

export const podLogsMenuItemInjectable = getInjectable({
  id: "pod-logs-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const { clusterId } = place;
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);
    // Asked for on each click and not when the menu is made, as the answer comes later.
    const getDockId = () => di.inject(clusterScopedDockIdInjectionToken, clusterId);

    return (object) => {
      if (isPod(object)) {
        // Used for one container and for all: no name means all of them. The details are left only
        // after the tab is open, so if opening fails they stay.
        const show = async (containerName?: string) => {
          const showLogs = await di.inject(showPodLogsTabInjectionToken, await getDockId());
          await showLogs({
            clusterId,
            namespace: object.getNs() ?? "default",
            podName: object.getName(),
            containerName,
          });
          await leaveDetails(object);
        };

        return getContainerMenuItems({
          id: "pod-logs",
          labelText: "Logs",
          Icon: SubjectIcon,
          orderNumber: 800,
          containers: object.getAllContainers(),
          onContainer: show,
          // Wrapped so that nothing the caller may pass is taken for a container name.
          onAll: () => show(),
        });
      }

      // The group is checked as well as the kind, since another API group may have a kind of the
      // same name. "apps/v1" and "batch/v1" pass, while "v1" and "apps.example/v1" do not, because
      // the slash must follow directly. Other objects get an empty list, which adds no item.
      return /^(?:apps|batch)\//.test(object.apiVersion) && workloadKinds.includes(object.kind)
        ? {
            id: "workload-pod-logs",
            kind: "action",
            labelText: "Logs",
            Icon: SubjectIcon,
            orderNumber: 800,
            onClick: async () => {
              const showLogs = await di.inject(
                showWorkloadLogsTabInjectionToken,
                await getDockId(),
              );
              await showLogs({ clusterId, workload: object });
              await leaveDetails(object);
            },
          }
        : [];
    };
  },
});
