/*
 * Answers questions about a place and acts on it, by finding the branch of the tree that stands
 * for it. The questions are answered from the tree as it is, with undefined, false or an empty
 * list for a place that is not in it. Revealing and drilling down go through reachPlaceInjectable
 * instead, which can bring a missing place into the tree first. Navigating reveals the place, and
 * then focuses or activates it if asked to.
 */
import { computed, runInAction } from "mobx";
import {
  ancestorOfNavigatorPlaceInjectionToken,
  ancestryOfNavigatorPlaceInjectionToken,
  drillDownToNavigatorPlaceInjectionToken,
  itemOfNavigatorPlaceInjectionToken,
  type NavigatorItem,
  type NavigatorPlace,
  navigateToNavigatorPlaceInjectionToken,
  navigatorPlaceHasChildrenReactiveInjectionToken,
  navigatorPlaceIsOpenReactiveInjectionToken,
  revealNavigatorPlaceInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { revealInNavigatorInjectionToken } from "../contracts.ts";
import { activateInNavigatorInjectable } from "./activation.ts";
import { drillDownInjectable } from "./drilling.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { getPlaceInjectable } from "./places.ts";
import { reachPlaceInjectable } from "./reaching.ts";
import { openNodesInjectable } from "./state.ts";
import {
  findBranchOfPlaceInjectable,
  findPathInTreeInjectable,
  navigatorTreeInjectable,
} from "./tree.ts";

// What the navigator does with a place, whatever stands there

const neverAborted = new AbortController().signal;

export const toNavigatorItemInjectable = make("to-navigator-item", (di) => {
  const { nodeOf } = di.inject(navigatorItemSourcesInjectable);
  const { legacyKindOf } = di.inject(navigatorKindsInjectable);

  // Three sources are tried in turn: the item of the entity's node, what its legacy kind makes of
  // it, and at last a bare id and name. So there is an item for an entity of any kind.
  return (entity: Entity): NavigatorItem =>
    nodeOf(entity.metadata.uid)?.item ??
    legacyKindOf(entity)?.toItem(entity) ?? {
      id: entity.metadata.id,
      name: entity.metadata.name,
    };
});

export const itemOfNavigatorPlaceInjectable = getInjectable({
  id: "item-of-navigator-place",
  injectionToken: itemOfNavigatorPlaceInjectionToken,
  instantiate: (di) => {
    const findBranch = di.inject(findBranchOfPlaceInjectable);
    const toItem = di.inject(toNavigatorItemInjectable);

    return (place) => {
      const branch = findBranch(place);

      return branch && toItem(branch.value);
    };
  },
});

export const navigatorPlaceIsOpenReactiveInjectable = getInjectable({
  id: "navigator-place-is-open-reactive",
  injectionToken: navigatorPlaceIsOpenReactiveInjectionToken,
  instantiate: (di) => {
    const findBranch = di.inject(findBranchOfPlaceInjectable);
    const { openNodes } = di.inject(openNodesInjectable);

    // Both the branch and the set of open nodes are read within the computed, so the answer can
    // change when the place appears as well as when it is opened.
    return (place) =>
      computed(() => {
        const branch = findBranch(place);

        return branch !== undefined && openNodes.has(branch.value.metadata.uid);
      });
  },
});

export const navigatorPlaceHasChildrenReactiveInjectable = getInjectable({
  id: "navigator-place-has-children-reactive",
  injectionToken: navigatorPlaceHasChildrenReactiveInjectionToken,
  instantiate: (di) => {
    const findBranch = di.inject(findBranchOfPlaceInjectable);

    // Goes by the subKind and does not count children, so a folder that is empty or not loaded yet
    // gives true as well.
    return (place) => computed(() => findBranch(place)?.value.subKind === "folder");
  },
});

/** The entities above a place, the nearest first. */
export const getEntitiesAboveInjectable = make("get-entities-above-navigator-place", (di) => {
  const findBranch = di.inject(findBranchOfPlaceInjectable);
  const findPath = di.inject(findPathInTreeInjectable);

  return (place: NavigatorPlace): readonly Entity[] => {
    const branch = findBranch(place);
    const path = (branch && findPath(branch.value.metadata.uid)) ?? [];

    // The path runs from the top to the entity itself, which is left out: A, B, C becomes B, A. As
    // slice makes a copy, reversing does not disturb the path that was found.
    return path.slice(0, -1).reverse();
  };
});

export const ancestryOfNavigatorPlaceInjectable = getInjectable({
  id: "ancestry-of-navigator-place",
  injectionToken: ancestryOfNavigatorPlaceInjectionToken,
  instantiate: (di) => {
    const getEntitiesAbove = di.inject(getEntitiesAboveInjectable);
    const getPlace = di.inject(getPlaceInjectable);

    return (place) => getEntitiesAbove(place).map(getPlace);
  },
});

export const ancestorOfNavigatorPlaceInjectable = provide(
  ancestorOfNavigatorPlaceInjectionToken,
  (di) => {
    const getEntitiesAbove = di.inject(getEntitiesAboveInjectable);
    const getPlace = di.inject(getPlaceInjectable);
    const toItem = di.inject(toNavigatorItemInjectable);

    return (place, ancestorKindId) => {
      // With the nearest first, an ancestor kind that occurs twice above the place gives the inner
      // one.
      const ancestor = getEntitiesAbove(place).find(
        (entity) => getPlace(entity).kind === ancestorKindId,
      );

      return ancestor && toItem(ancestor);
    };
  },
);

export const revealNavigatorPlaceInjectable = provide(revealNavigatorPlaceInjectionToken, (di) => {
  const reach = di.inject(reachPlaceInjectable);
  const findPath = di.inject(findPathInTreeInjectable);
  const { openNodes } = di.inject(openNodesInjectable);

  // A caller without a signal gets one that does not abort, so the search then ends by finding the
  // place or by failing.
  return (place, signal = neverAborted) =>
    reach(place, signal, async ({ value }) => {
      const { uid } = value.metadata;

      runInAction(() => {
        // Opens what is above the entity and leaves the entity itself as it is. This comes before
        // the reveal, since a row under a closed folder has nowhere to show. One action makes it a
        // single change for reactions.
        for (const { metadata } of findPath(uid)?.slice(0, -1) ?? []) {
          openNodes.add(metadata.uid);
        }
      });

      const reveal = await di.inject(revealInNavigatorInjectionToken);
      // Awaited within the callback, because the branches are held in the tree just until the
      // callback settles.
      await reveal(uid, true);
    });
});

export const navigateToNavigatorPlaceInjectable = provide(
  navigateToNavigatorPlaceInjectionToken,
  (di) => {
    const reveal = di.inject(revealNavigatorPlaceInjectionToken);
    const findBranch = di.inject(findBranchOfPlaceInjectable);
    const activate = di.inject(activateInNavigatorInjectable);

    // The two flags are taken off, and what remains of the argument is the place.
    return async ({ activate: isActivated = false, takesFocus = false, ...place }) => {
      await reveal(place);
      // Looked up after revealing, since the place may not have been in the tree before and reveal
      // does not hand back its branch. If it has gone again, nothing is activated.
      const branch = findBranch(place);

      if (takesFocus) {
        // Revealing moves the focus just when it is nowhere or on a row. This moves it regardless
        // of where the user is.
        di.inject(navigatorTreeInjectable).focus(branch?.value.metadata.uid);
      }

      if (isActivated && branch) {
        await activate(branch.value);
      }
    };
  },
);

export const drillDownToNavigatorPlaceInjectable = getInjectable({
  id: "drill-down-to-navigator-place",
  injectionToken: drillDownToNavigatorPlaceInjectionToken,
  instantiate: (di) => {
    const reach = di.inject(reachPlaceInjectable);
    const drillDown = di.inject(drillDownInjectable);

    // The drilling happens within the callback, while what leads to the place is still held in the
    // tree.
    return (place) =>
      reach(place, neverAborted, async ({ value }) => drillDown(value.metadata.uid));
  },
});
