import { computed, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { rootEntity } from "#kube/entities/contracts.ts";
import {
  baseEntityPathInjectionToken,
  drillDownInNavigatorInjectionToken,
  drilledInEntitiesInjectionToken,
  drilledInEntityUidInjectionToken,
  isDrilledInInjectionToken,
  isNotDrilledInInjectionToken,
} from "../contracts.ts";
import { openEntityForUserInjectable } from "./opening.ts";
import { drilledPathInjectable, openNodesInjectable } from "./state.ts";
import { findPathInTreeInjectable } from "./tree.ts";

export const drillDownInjectable = getInjectable({
  id: "drill-down-in-navigator-now",
  instantiate: (di) => {
    const drilledPath = di.inject(drilledPathInjectable);
    const findPath = di.inject(findPathInTreeInjectable);
    const { openNodes } = di.inject(openNodesInjectable);
    const openForUser = di.inject(openEntityForUserInjectable);

    /** For an entity that is in the tree, or above what it shows. */
    return (uid: string) =>
      runInAction(() => {
        const path = drilledPath.get();
        const index = path.findIndex(({ metadata }) => metadata.uid === uid);
        const below = findPath(uid);

        if (index >= 0) {
          drilledPath.set(path.slice(0, index + 1));
        } else if (below) {
          drilledPath.set([...path, ...below]);
          openNodes.add(uid);
          void openForUser(below.at(-1) ?? rootEntity);
        }
      });
  },
});

export const drillOutInNavigatorInjectable = getInjectable({
  id: "drill-out-in-navigator",
  instantiate: (di) => {
    const drilledPath = di.inject(drilledPathInjectable);

    return () => runInAction(() => drilledPath.set([rootEntity]));
  },
});

export const drillDownInNavigatorInjectable = getInjectable({
  id: "drill-down-in-navigator",
  injectionToken: drillDownInNavigatorInjectionToken,
  instantiate: async (di) => {
    await di.inject(openNodesInjectable).untilLoaded();
    const drillDown = di.inject(drillDownInjectable);

    return async (uid: string) => drillDown(uid);
  },
});

export const baseEntityPathInjectable = getInjectable({
  id: "base-entity-path",
  injectionToken: baseEntityPathInjectionToken,
  instantiate: async (di) => {
    const drilledPath = di.inject(drilledPathInjectable);

    return computed(() => drilledPath.get().map(({ metadata }) => metadata.uid));
  },
});

export const drilledInEntityUidInjectable = getInjectable({
  id: "drilled-in-entity-uid",
  injectionToken: drilledInEntityUidInjectionToken,
  instantiate: (di) => {
    const drilledPath = di.inject(drilledPathInjectable);

    return computed(() => (drilledPath.get().at(-1) ?? rootEntity).metadata.uid);
  },
});

export const drilledInEntitiesInjectable = getInjectable({
  id: "drilled-in-entities",
  injectionToken: drilledInEntitiesInjectionToken,
  instantiate: (di) => {
    const drilledPath = di.inject(drilledPathInjectable);

    return computed(() => drilledPath.get());
  },
});

export const isDrilledInInjectable = getInjectable({
  id: "is-drilled-in",
  injectionToken: isDrilledInInjectionToken,
  instantiate: (di) => {
    const drilledPath = di.inject(drilledPathInjectable);

    return computed(() => drilledPath.get().length > 1);
  },
});

export const isNotDrilledInInjectable = getInjectable({
  id: "is-not-drilled-in",
  injectionToken: isNotDrilledInInjectionToken,
  instantiate: (di) => {
    const isDrilledIn = di.inject(isDrilledInInjectionToken);

    return computed(() => !isDrilledIn.get());
  },
});
