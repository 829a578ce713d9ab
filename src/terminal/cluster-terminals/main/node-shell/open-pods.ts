import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { podApiInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

export const nodeShellNamespace = "kube-system";

/** The pods of node shells that are open, by their names. */
export const openNodeShellPodsInjectable = make(
  "open-node-shell-pods",
  () => new Map<string, { readonly clusterId: string; readonly remove: () => Promise<void> }>(),
);

/** The names of the pods that node shells have left in a cluster, or still use. They may do everything there. */
export const nodeShellPodsOfClusterInjectable = getInjectable({
  id: "node-shell-pods-of-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    di.inject(getPersistedInjectionToken)(
      ["node-shell-pods", clusterId],
      observable.set<string>([], { deep: false }),
    ),
});

export const deleteNodeShellPodInjectable = getInjectable({
  id: "delete-node-shell-pod",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const podApi = di.inject(podApiInjectionToken, clusterId);
    const pods = di.inject(nodeShellPodsOfClusterInjectable, clusterId);

    return async (name: string) => {
      try {
        await podApi.delete({ name, namespace: nodeShellNamespace });
      } catch (error) {
        if (getErrorStatus(error) !== 404) {
          throw error;
        }
      }

      const names = await pods.promise();
      runInAction(() => names.delete(name));
    };
  },
});

export const removeLeftNodeShellPodsInjectable = make(
  "remove-left-node-shell-pods",
  (di) => async (clusterId: string) => {
    const openPods = di.inject(openNodeShellPodsInjectable);
    const names = await di.inject(nodeShellPodsOfClusterInjectable, clusterId).promise();

    for (const name of [...names].filter((left) => !openPods.has(left))) {
      try {
        await di.inject(deleteNodeShellPodInjectable, clusterId)(name);
      } catch (error) {
        di.inject(logErrorInjectionToken)(`[NODE-SHELL]: could not remove the pod ${name}`, error);
      }
    }
  },
);
