/*
 * Moves the base of the navigator up and down and tells others where it is. The shared state is
 * the drilled path, a list from the root to the entity whose children are shown. Drilling down
 * cuts or extends it, drilling out resets it to the root, and the provided values are computed
 * from it. A reaction watches whether the last entity still exists and drills out when it stays
 * away.
 */
import { comparer, computed, reaction, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { getEntityInjectionToken, rootEntity } from "#kube/entities/contracts.ts";
import {
  baseEntityPathInjectionToken,
  drillDownInNavigatorInjectionToken,
  drilledInEntitiesInjectionToken,
  drilledInEntityUidInjectionToken,
  isDrilledInInjectionToken,
  isNotDrilledInInjectionToken,
} from "../contracts.ts";
import { openEntityForUserInjectable } from "./opening.ts";
import { isItemEntity } from "./places.ts";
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
      // The path and the tree are both read before anything changes, since the tree may depend on
      // the path.
      const path = drilledPath.get();
      const index = path.findIndex(({ metadata }) => metadata.uid === uid);
      const below = findPath(uid);

      if (index >= 0) {
        // Going up cuts the path after the entity. With root, a and b on it, drilling to a finds
        // index 1 and leaves root and a. Drilling to the last one changes nothing.
        drilledPath.set(path.slice(0, index + 1));
      } else if (below) {
        // What findPath gives starts below the present base, so it is appended. A uid found in
        // neither place leaves everything as it was.
        drilledPath.set([...path, ...below]);
        openNodes.add(uid);
        void openForUser(below.at(-1) ?? rootEntity);
      }
    });
});

export const drillOutInNavigatorInjectable = make("drill-out-in-navigator", (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  // The root stays on the path, so a length of one means not drilled in.
  return () => runInAction(() => drilledPath.set([rootEntity]));
});

/** A program that writes a kubeconfig anew may remove the old one first. */
const patience = 10_000;

/** Shows the whole tree again once the catalog has lost what the user has drilled into, until it is ended. */
export const leaveGoneEntitiesInjectable = make("leave-gone-entities-in-navigator", (di) => {
  const drilledPath = di.inject(drilledPathInjectable);
  const drillOut = di.inject(drillOutInNavigatorInjectable);
  const getEntity = di.inject(getEntityInjectionToken);
  const setTimer = di.inject(setControlledTimeoutInjectionToken);

  const look = () => {
    const base = drilledPath.get().at(-1) ?? rootEntity;
    const { uid } = base.metadata;

    // Items are not in the catalog, so a lookup would report them as gone. They count as there.
    return { uid, isThere: isItemEntity(base) || getEntity(uid).get() !== undefined };
  };

  return () =>
    reaction(
      look,
      ({ uid, isThere }, before) => {
        // What the user has just drilled into is there, though main may not have told yet.
        if (!isThere && before?.isThere && before.uid === uid) {
          // Started only when the same entity was there before. One that has not arrived yet does
          // not start it.
          setTimer(() => {
            // Looks again after the wait, because the entity may be back or the user may have gone
            // elsewhere. In both cases the path is left alone.
            const now = look();

            if (!now.isThere && now.uid === uid) {
              drillOut();
            }
          }, patience);
        }
      },
      { equals: comparer.structural },
    );
});

export const drillDownInNavigatorInjectable = provide(
  drillDownInNavigatorInjectionToken,
  async (di) => {
    // Drilling down adds to the open nodes, so it is not handed out before they are loaded.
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

  // An empty path counts as the root, so there is a uid to give in any case.
  return computed(() => (drilledPath.get().at(-1) ?? rootEntity).metadata.uid);
});

export const drilledInEntitiesInjectable = provide(drilledInEntitiesInjectionToken, (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  return computed(() => drilledPath.get());
});

export const isDrilledInInjectable = provide(isDrilledInInjectionToken, (di) => {
  const drilledPath = di.inject(drilledPathInjectable);

  // The first entry is the root, so it takes a second one to be drilled in. An empty path gives
  // false as well.
  return computed(() => drilledPath.get().length > 1);
});

export const isNotDrilledInInjectable = provide(isNotDrilledInInjectionToken, (di) => {
  const isDrilledIn = di.inject(isDrilledInInjectionToken);

  return computed(() => !isDrilledIn.get());
});
