import { autorun, computed } from "mobx";
import { getNavigatorNodeUid, type NavigatorPlace } from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  type Composite,
  findCompositeBy,
  forEachComposite,
} from "#core/utilities/contributions/composite.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { type Entity, getEntityInjectionToken, rootEntity } from "#kube/entities/contracts.ts";
import { TreeApi } from "#ui/components/tree/tree-api.ts";
import { navigatorBranchesInjectable } from "./branches.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { openEntityForUserInjectable } from "./opening.ts";
import { getPlaceInjectable, isItemEntity } from "./places.ts";
import { drilledPathInjectable, openNodesInjectable } from "./state.ts";

const toRoot = (value: Entity, children: Composite<Entity>["children"]): Composite<Entity> => ({
  id: value.metadata.uid,
  value,
  children,
});

/** The tree that the navigator shows, below the entity that the user has drilled into. */
export const navigatorSubTreeInjectable = make("navigator-sub-tree-state", (di) => {
  const { getBranches } = di.inject(navigatorBranchesInjectable);
  const drilledPath = di.inject(drilledPathInjectable);
  const getEntity = di.inject(getEntityInjectionToken);

  return computed(() => {
    const base = expectDefined(drilledPath.get().at(-1), "The path has the root at least.");
    const isInCatalog = base !== rootEntity && !isItemEntity(base);
    // Its own row shows what has become of it since, and nobody follows the list that it came from.
    const latest = isInCatalog ? getEntity(base.metadata.uid).get() : undefined;

    return toRoot(latest ?? base, getBranches(base).get());
  });
});

export const navigatorTreeInjectable = make("navigator-tree", (di) => {
  const subTree = di.inject(navigatorSubTreeInjectable);
  const { openNodes, isLoaded } = di.inject(openNodesInjectable);
  const openForUser = di.inject(openEntityForUserInjectable);

  return new TreeApi<Entity>({
    tree: computed(() => {
      if (!isLoaded.get()) {
        return undefined;
      }

      const shown = subTree.get();

      // The folder that the user has drilled into has a row, the root has none.
      return shown.value === rootEntity
        ? shown
        : toRoot(rootEntity, [{ ...shown, parentId: rootEntity.metadata.uid }]);
    }),
    openNodes,
    isLeaf: ({ value }) => value.subKind === "leaf",
    onOpen: ({ value }) => openForUser(value),
  });
});

/** Follows the children of every open node, and asks for the items below it, until it is ended. */
export const keepBranchesLoadingInjectable = make("keep-navigator-branches-loading", (di) => {
  const subTree = di.inject(navigatorSubTreeInjectable);
  const { areChildrenShown, isFollowed } = di.inject(navigatorBranchesInjectable);
  const { start } = di.inject(navigatorItemSourcesInjectable);
  const { childKindsOf, legacyKindOf } = di.inject(navigatorKindsInjectable);
  const getPlace = di.inject(getPlaceInjectable);

  return (): (() => void) =>
    autorun(() => {
      forEachComposite(subTree.get(), ({ value }) => {
        if (!isFollowed(value.metadata.uid)) {
          return;
        }

        const place = getPlace(value);

        if (childKindsOf(place.kind).length > 0) {
          start({
            uid: value.metadata.uid,
            place,
            item: legacyKindOf(value)?.toItem(value) ?? value.metadata,
            childrenShown: areChildrenShown(value),
          });
        }
      });
    });
});

/** The node of an entity, also where its row does not show. */
export const findNavigatorBranchInjectable = make("find-navigator-branch", (di) => {
  const subTree = di.inject(navigatorSubTreeInjectable);

  return (matches: (entity: Entity) => boolean): Composite<Entity> | undefined =>
    findCompositeBy(subTree.get(), matches);
});

export const findBranchOfPlaceInjectable = make("find-navigator-branch-of-place", (di) => {
  const findBranch = di.inject(findNavigatorBranchInjectable);
  const getPlace = di.inject(getPlaceInjectable);

  return (place: NavigatorPlace): Composite<Entity> | undefined => {
    const uid = getNavigatorNodeUid(place);

    return findBranch((entity) => getNavigatorNodeUid(getPlace(entity)) === uid);
  };
});

/** The entities from below the root down to one in the tree, that one included. */
export const findPathInTreeInjectable = make("find-path-in-navigator-tree", (di) => {
  const subTree = di.inject(navigatorSubTreeInjectable);

  return (uid: string): readonly Entity[] | undefined => findPath(subTree.get(), uid);
});

const findPath = ({ children }: Composite<Entity>, uid: string): readonly Entity[] | undefined => {
  for (const child of children) {
    const below = child.id === uid ? [] : findPath(child, uid);

    if (below) {
      return [child.value, ...below];
    }
  }

  return undefined;
};
