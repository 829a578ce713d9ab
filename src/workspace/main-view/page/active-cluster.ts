import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  activeTabClusterIdInjectionToken,
  activeTabClusterIdReactiveInjectionToken,
  clusterIdOfTabInjectionToken,
} from "../contracts.ts";
import { mainViewInjectable } from "./main-view.ts";

export const activeTabClusterIdReactiveInjectable = provide(
  activeTabClusterIdReactiveInjectionToken,
  (di) => {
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
);

export const activeTabClusterIdInjectable = provide(
  activeTabClusterIdInjectionToken,
  (di) => async () => {
    await di.inject(mainViewInjectable).isLoaded();

    return di.inject(activeTabClusterIdReactiveInjectable).get();
  },
);
