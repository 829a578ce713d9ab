import { isEqual } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { ConnectionUpdate } from "#kube/clusters/contracts.ts";
import { clusterConnectionUpdatesInjectionToken } from "./contracts.ts";

/** A cluster that can't be reached gives rise to more and more of them. */
const mostUpdates = 100;

export const clusterConnectionUpdatesInjectable = getInjectable({
  id: "cluster-connection-updates",
  injectionToken: clusterConnectionUpdatesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _clusterId: string) => observable.array<ConnectionUpdate>([], { deep: false }),
});

export const tellConnectionUpdateInjectable = getInjectable({
  id: "tell-connection-update",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const updates = di.inject(clusterConnectionUpdatesInjectionToken, clusterId);

    return (level: ConnectionUpdate["level"], message: string): void =>
      runInAction(() => {
        // A cluster that is gone is looked for again and again.
        if (isEqual(updates.at(-1), { level, message })) {
          return;
        }

        updates.push({ level, message });
        updates.splice(0, updates.length - mostUpdates);
      });
  },
});
