/*
 * Answers which dock belongs to the main view tab in front, once as a function to await and once
 * as a value that MobX tracks. Both ask for the active cluster first and give undefined when there
 * is none.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  activeTabClusterIdInjectionToken,
  activeTabClusterIdReactiveInjectionToken,
  activeTabDockIdInjectionToken,
  activeTabDockIdReactiveInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "../contracts.ts";

export const activeTabDockIdInjectable = provide(
  activeTabDockIdInjectionToken,
  (di) => async () => {
    const clusterId = await di.inject(activeTabClusterIdInjectionToken)();

    return clusterId === undefined
      ? undefined
      : di.inject(clusterScopedDockIdInjectionToken, clusterId);
  },
);

export const activeTabDockIdReactiveInjectable = provide(
  activeTabDockIdReactiveInjectionToken,
  (di) => {
    const clusterId = di.inject(activeTabClusterIdReactiveInjectionToken);
    const getDockId = di.injectFactory(clusterScopedDockIdInjectionToken);

    return computed(() => {
      const id = clusterId.get();

      // Read inside the computed, so a change of the dock's id is followed just like a change of
      // the cluster.
      return id === undefined ? undefined : asReactive(getDockId(id)).get();
    });
  },
);
