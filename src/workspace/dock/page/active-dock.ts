import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  activeTabClusterIdInjectionToken,
  activeTabClusterIdReactiveInjectionToken,
  activeTabDockIdInjectionToken,
  activeTabDockIdReactiveInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "../contracts.ts";

export const activeTabDockIdInjectable = getInjectable({
  id: "active-tab-dock-id",
  injectionToken: activeTabDockIdInjectionToken,
  instantiate: (di) => async () => {
    const clusterId = await di.inject(activeTabClusterIdInjectionToken)();

    return clusterId === undefined
      ? undefined
      : di.inject(clusterScopedDockIdInjectionToken, clusterId);
  },
});

export const activeTabDockIdReactiveInjectable = getInjectable({
  id: "active-tab-dock-id-reactive",
  injectionToken: activeTabDockIdReactiveInjectionToken,
  instantiate: (di) => {
    const clusterId = di.inject(activeTabClusterIdReactiveInjectionToken);
    const getDockId = di.injectFactory(clusterScopedDockIdInjectionToken);

    return computed(() => {
      const id = clusterId.get();

      return id === undefined ? undefined : asReactive(getDockId(id)).get();
    });
  },
});
