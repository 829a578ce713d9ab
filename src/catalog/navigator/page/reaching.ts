/*
 * Brings a place into the tree if it is missing, runs a callback on its branch, and then releases
 * what was held for that. The first injectable owns the resources: its enter function opens an
 * entity, watches it and waits for its children, and notes how to stop. The second decides what to
 * enter: the path to a known uid, the parent of the place, or the folders below a start. Its find
 * and search call each other, climbing from parent to parent until one is in the tree.
 */
import { isEqual } from "es-toolkit";
import { runInAction, when } from "mobx";
import type {
  LegacyNavigatorItemKind,
  NavigatorPlace,
} from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import { rejectPromiseBy } from "#core/utilities/events/abort.ts";
import {
  type Entity,
  entityApiVersion,
  getPathFromRootInjectionToken,
  requestEntitiesWithKindInjectionToken,
  rootEntity,
} from "#kube/entities/contracts.ts";
import { drilledInEntityUidInjectionToken, isDrilledInInjectionToken } from "../contracts.ts";
import { navigatorBranchesInjectable } from "./branches.ts";
import { drillOutInNavigatorInjectable } from "./drilling.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { openEntityInjectable } from "./opening.ts";
import { entityUidOf, isItemEntity } from "./places.ts";
import { openNodesInjectable, watchedNodesInjectable } from "./state.ts";
import {
  findBranchOfPlaceInjectable,
  findNavigatorBranchInjectable,
  keepBranchesLoadingInjectable,
} from "./tree.ts";

type Branch = Composite<Entity>;

/** Keeps the children of an entity in the tree, for as long as it takes to find something there. */
type Enter = (entity: Entity) => Promise<void>;

/**
 * Finds a place that may not be in the tree yet, and does something while it is there. What had to be
 * followed for it is followed no longer then, unless it is open.
 */
export const reachPlaceInjectable = make("reach-navigator-place", (di) => {
  const { haveChildrenArrived } = di.inject(navigatorBranchesInjectable);
  const { open } = di.inject(openEntityInjectable);
  const { watch } = di.inject(watchedNodesInjectable);
  const { untilLoaded } = di.inject(openNodesInjectable);
  const keepBranchesLoading = di.inject(keepBranchesLoadingInjectable);
  const findPlace = di.inject(findPlaceInjectable);
  const isDrilledIn = di.inject(isDrilledInInjectionToken);
  const drillOut = di.inject(drillOutInNavigatorInjectable);

  return async <Outcome>(
    place: NavigatorPlace,
    signal: AbortSignal,
    use: (branch: Branch) => Promise<Outcome>,
  ): Promise<Outcome> => {
    await untilLoaded();
    const cleanUp = [keepBranchesLoading()];

    const enter: Enter = async (entity) => {
      if (entity.metadata.uid !== rootEntity.metadata.uid) {
        // The opening itself takes no signal. The race ends the waiting on an abort, while the
        // opening may still go on.
        await Promise.race([open(entity), rejectPromiseBy(signal)]);
        // Noted before the wait for children, so that the watching is stopped even if that wait is
        // aborted.
        cleanUp.push(watch(entity.metadata.uid));
        await when(() => haveChildrenArrived(entity), { signal });
      }
    };

    try {
      // The place may lie outside the folder that the user has drilled into. A failure is
      // therefore followed by one more try after drilling out, but not if the search was aborted
      // or nothing is drilled into.
      const branch = await findPlace(place, enter).catch((error) => {
        signal.throwIfAborted();

        if (!isDrilledIn.get()) {
          throw error;
        }

        drillOut();

        return findPlace(place, enter);
      });
      // A place that was in the tree already is found without any wait that heeds the signal, so
      // it is checked once more before the callback runs.
      signal.throwIfAborted();

      // The await matters: without it, the finally block would release the branches while the
      // callback is still using them.
      return await use(branch);
    } finally {
      for (const stop of cleanUp) {
        stop();
      }
    }
  };
});

export const findPlaceInjectable = make("find-navigator-place", (di) => {
  const { parentKindIdOfKind, findLegacyKind } = di.inject(navigatorKindsInjectable);
  const { openNodes } = di.inject(openNodesInjectable);
  const findBranchOfPlace = di.inject(findBranchOfPlaceInjectable);
  const findBranch = di.inject(findNavigatorBranchInjectable);
  const getPathFromRoot = di.inject(getPathFromRootInjectionToken);
  const requestEntities = di.inject(requestEntitiesWithKindInjectionToken);
  const drilledInUid = di.inject(drilledInEntityUidInjectionToken);

  const findByUid = (uid: string) => findBranch(({ metadata }) => metadata.uid === uid);

  const findThroughPath = async (uid: string, enter: Enter) => {
    const path = await getPathFromRoot(uid);
    const base = path.indexOf(drilledInUid.get());

    // Starts at the folder drilled into and stops short of the entity itself. For the path A, B,
    // C, D with C drilled into, the index is 2 and C alone is entered. If that folder is not on
    // the path, indexOf gives -1, and the walk starts at A.
    for (const ancestorUid of path.slice(Math.max(0, base), -1)) {
      const ancestor = findByUid(ancestorUid);

      if (!ancestor) {
        // A gap ends the walk without an error; the lookup after the loop then decides.
        break;
      }

      await enter(ancestor.value);
    }

    return findByUid(uid);
  };

  const findWhereSeen = async (
    { entityKinds, toIds }: LegacyNavigatorItemKind,
    { ids }: NavigatorPlace,
    enter: Enter,
  ) => {
    // The kinds are requested one after the other, so those after the first match are not
    // requested.
    for (const kind of entityKinds) {
      const entities = await requestEntities({ apiVersion: entityApiVersion, kind });
      // Compares the ids by content, as two arrays with the same ids need not be the same array.
      const entity = entities.find((candidate) => isEqual(toIds(candidate), ids));

      if (entity) {
        return findThroughPath(entity.metadata.uid, enter);
      }
    }

    return undefined;
  };

  /** What is nearer to the start is looked at first. */
  const searchBelow = async (start: Branch, place: NavigatorPlace, enter: Enter) => {
    const queue = [start];

    // The loop also visits what is pushed to the queue while it runs, which makes this a
    // breadth-first search.
    for (const branch of queue) {
      await enter(branch.value);
      const found = findBranchOfPlace(place);

      if (found) {
        return found;
      }

      // The branch in the queue may date from before its children arrived, so it is read again
      // after entering. Leaves and item entities are not queued, and so are not opened by this
      // search.
      const { children } = findByUid(branch.value.metadata.uid) ?? branch;
      queue.push(
        ...children.filter(({ value }) => value.subKind === "folder" && !isItemEntity(value)),
      );
    }

    return undefined;
  };

  const search = async (place: NavigatorPlace, enter: Enter) => {
    const entityUid = entityUidOf(place);

    if (entityUid !== undefined) {
      return findThroughPath(entityUid, enter);
    }

    const parentKindId = parentKindIdOfKind(place.kind);

    if (parentKindId !== undefined && place.ids.length > 0) {
      // The ids of the parent are those of the place without the last: a place at a, b is looked
      // for under the parent at a. The parent may be missing too, and is then searched for in the
      // same way.
      const parent = await find({ kind: parentKindId, ids: place.ids.slice(0, -1) }, enter);
      await enter(parent.value);
      // Stays after the search, unlike the watching that enter has begun, so the parent remains
      // open.
      runInAction(() => openNodes.add(parent.value.metadata.uid));

      return findBranchOfPlace(place);
    }

    const legacyKind = findLegacyKind(place.kind);

    // Without foundUnder there is no start to search from, so the entities of the kind are
    // requested instead. An unknown kind gives undefined, which find turns into an error.
    if (!legacyKind?.foundUnder) {
      return legacyKind && findWhereSeen(legacyKind, place, enter);
    }

    return searchBelow(await find(legacyKind.foundUnder(...place.ids), enter), place, enter);
  };

  const find = async (place: NavigatorPlace, enter: Enter): Promise<Branch> => {
    // A place that is in the tree already costs no request and opens nothing.
    const branch = findBranchOfPlace(place) ?? (await search(place, enter));

    if (!branch) {
      throw new Error(
        `There is no navigator item of kind "${place.kind}" at ${JSON.stringify(place.ids)}.`,
      );
    }

    return branch;
  };

  return find;
});
