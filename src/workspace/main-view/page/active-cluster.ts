import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import {
  activeTabClusterIdInjectionToken,
  activeTabClusterIdReactiveInjectionToken,
  activeTabDockIdInjectionToken,
  activeTabDockIdReactiveInjectionToken,
  clusterIdOfTabInjectionToken,
} from "../contracts.ts";
import { mainViewInjectable } from "./main-view.ts";

export const activeTabClusterIdReactiveInjectable = getInjectable({
  id: "active-tab-cluster-id-reactive",
  injectionToken: activeTabClusterIdReactiveInjectionToken,
  instantiate: (di) => {
    const { selectedTab } = di.inject(mainViewInjectable);
    const askers = di.inject(computedInjectManyInjectionToken)(clusterIdOfTabInjectionToken);

    return computed(() => {
      const tab = selectedTab.get();

      for (const getClusterId of tab ? askers.get() : []) {
        const clusterId = tab && getClusterId(tab);

        if (clusterId !== undefined) {
          return clusterId;
        }
      }

      return undefined;
    });
  },
});

export const activeTabClusterIdInjectable = getInjectable({
  id: "active-tab-cluster-id",
  injectionToken: activeTabClusterIdInjectionToken,
  instantiate: (di) => async () => {
    await di.inject(mainViewInjectable).isLoaded();

    return di.inject(activeTabClusterIdReactiveInjectable).get();
  },
});

export const activeTabDockIdInjectable = getInjectable({
  id: "active-tab-dock-id",
  injectionToken: activeTabDockIdInjectionToken,
  instantiate: (di) => async () => {
    const clusterId = await di.inject(activeTabClusterIdInjectable)();

    return clusterId === undefined
      ? undefined
      : di.inject(clusterScopedDockIdInjectionToken, clusterId);
  },
});

export const activeTabDockIdReactiveInjectable = getInjectable({
  id: "active-tab-dock-id-reactive",
  injectionToken: activeTabDockIdReactiveInjectionToken,
  instantiate: (di) => {
    const clusterId = di.inject(activeTabClusterIdReactiveInjectable);
    const getDockId = di.injectFactory(clusterScopedDockIdInjectionToken);

    return computed(() => {
      const id = clusterId.get();

      return id === undefined ? undefined : asReactive(getDockId(id)).get();
    });
  },
});
