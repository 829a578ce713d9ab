/*
 * Builds the rows below a parent as nested MobX computeds, going down only into folders that are
 * followed. The children of a node come from the catalog and from the item sources. They are
 * merged, matched with the objects of the previous answer and sorted, and the row for a new name
 * goes on top. One computed is cached for each parent uid, so readers of the same node share the
 * work.
 */
import { comparer, computed, type IComputedValue } from "mobx";
import { sortChildrenInjectionToken } from "#catalog/entities/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import {
  areChildrenUnanswered,
  type Entity,
  isLoadingEntity,
  watchForChildrenOfEntityInjectionToken,
} from "#kube/entities/contracts.ts";
import { createPlaceholderInjectable } from "./creating.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { isItemEntity } from "./places.ts";
import { drilledPathInjectable, openNodesInjectable, watchedNodesInjectable } from "./state.ts";

type Branches = readonly Composite<Entity>[];

const always = computed(() => true);
const noEntities = computed((): readonly Entity[] => []);
const noBranches: Branches = [];

/** The tree, as far as somebody has opened it. What is followed in the catalog is what is read here. */
export const navigatorBranchesInjectable = make("navigator-branches", (di) => {
  const watchChildren = di.inject(watchForChildrenOfEntityInjectionToken);
  const { entitiesUnder, haveSettledUnder } = di.inject(navigatorItemSourcesInjectable);
  const { legacyKindOf } = di.inject(navigatorKindsInjectable);
  const sortChildren = di.inject(sortChildrenInjectionToken);
  const { openNodes } = di.inject(openNodesInjectable);
  const watchedNodes = di.inject(watchedNodesInjectable);
  const drilledPath = di.inject(drilledPathInjectable);
  const createPlaceholder = di.inject(createPlaceholderInjectable);
  const branchesByParent = new Map<string, IComputedValue<Branches>>();

  const areChildrenShown = (entity: Entity): IComputedValue<boolean> => {
    const legacyKind = legacyKindOf(entity);

    // Kinds without such a condition show their children at all times.
    return legacyKind?.childrenShown?.(...legacyKind.toIds(entity)) ?? always;
  };

  // Items are not in the catalog, so nothing is watched for them. Their children come from
  // entitiesUnder alone.
  const getCatalogChildren = (parent: Entity) =>
    isItemEntity(parent) ? noEntities : watchChildren(parent.metadata.uid);

  // The last entity of the drilled path counts too, because its children are what the navigator
  // shows even when it is not open itself.
  const isFollowed = (uid: string) =>
    openNodes.has(uid) || watchedNodes.has(uid) || drilledPath.get().at(-1)?.metadata.uid === uid;

  const getBranches = (parent: Entity): IComputedValue<Branches> => {
    const { uid } = parent.metadata;

    return getOrInsertWith(branchesByParent, uid, () => {
      const catalogChildren = getCatalogChildren(parent);
      const keepSame = getKeeperOfSame();

      const entities = computed(
        () => {
          // Returning before the catalog is read leaves it unobserved by this computed while the
          // children are hidden.
          if (!areChildrenShown(parent).get()) {
            return [];
          }

          const placeholder = createPlaceholder.get();
          const children = keepSame([...catalogChildren.get(), ...entitiesUnder(uid)]);

          // The placeholder stays outside the sort, so it keeps the top place whatever name it
          // has.
          return [
            ...(placeholder?.metadata.parentId === uid ? [placeholder] : []),
            ...children.toSorted(sortChildren(parent)),
          ];
        },
        { equals: comparer.shallow },
      );

      // Kept apart from the computed above, so opening or closing a folder rebuilds the branches
      // without merging and sorting again. The shallow comparison there stops an answer with the
      // same objects in the same order from getting this far.
      return computed(() =>
        entities.get().map((entity) => ({
          id: entity.metadata.uid,
          parentId: uid,
          value: entity,
          children:
            entity.subKind === "folder" && isFollowed(entity.metadata.uid)
              ? getBranches(entity).get()
              : noBranches,
        })),
      );
    });
  };

  return {
    areChildrenShown,
    isFollowed,
    getBranches,
    /** Whether all that can have children there has answered, or failed. */
    haveChildrenArrived: (parent: Entity): boolean => {
      const children = getCatalogChildren(parent).get();

      return (
        !areChildrenUnanswered(children) &&
        !children.some(isLoadingEntity) &&
        haveSettledUnder(parent.metadata.uid)
      );
    },
  };
});

/** Every answer brings copies. Rows whose entities are still the same objects are not drawn again. */
const getKeeperOfSame = () => {
  // Replaced as a whole on each call, so entities that have gone are forgotten. If a and b are
  // known and the next answer has an equal a and a changed b, the result holds the old a and the
  // new b. A uid that occurs twice gives one row.
  let latest: ReadonlyMap<string, Entity> = new Map();

  return (entities: readonly Entity[]): readonly Entity[] => {
    latest = new Map(
      entities.map((entity) => {
        const { uid } = entity.metadata;
        const known = latest.get(uid);

        return [uid, known && comparer.structural(known, entity) ? known : entity];
      }),
    );

    return [...latest.values()];
  };
};
