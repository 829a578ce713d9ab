import { computed, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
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

export const drillDownInjectable = make("drill-down-in-navigator-now", (di) => {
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
});

export const drillOutInNavigatorInjectable = make("drill-out-in-navigator", (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return () => runInAction(() => drilledPath.set([rootEntity]));
});

export const drillDownInNavigatorInjectable = provide(
  drillDownInNavigatorInjectionToken,
  async (di) => {
    await di.inject(openNodesInjectable).untilLoaded();
    const drillDown = di.inject(drillDownInjectable);

    return async (uid: string) => drillDown(uid);
  },
);

export const baseEntityPathInjectable = provide(baseEntityPathInjectionToken, async (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return computed(() => drilledPath.get().map(({ metadata }) => metadata.uid));
});

export const drilledInEntityUidInjectable = provide(drilledInEntityUidInjectionToken, (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return computed(() => (drilledPath.get().at(-1) ?? rootEntity).metadata.uid);
});

export const drilledInEntitiesInjectable = provide(drilledInEntitiesInjectionToken, (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return computed(() => drilledPath.get());
});

export const isDrilledInInjectable = provide(isDrilledInInjectionToken, (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return computed(() => drilledPath.get().length > 1);
});

export const isNotDrilledInInjectable = provide(isNotDrilledInInjectionToken, (di) => {
  const isDrilledIn = di.inject(isDrilledInInjectionToken);

  return computed(() => !isDrilledIn.get());
});
