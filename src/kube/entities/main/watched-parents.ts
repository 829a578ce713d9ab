/*
 * Lets the watching of a parent's children decide whether sources marked `onlyWhileWatched` are
 * asked. The first observer of the children starts a reaction that follows the matching sources,
 * and the last one to leave ends it. Answers don't come back directly: they go to the store of
 * latest children, from there into the tree, and so to the computed being observed.
 */
import { comparer, computed, onBecomeObserved, onBecomeUnobserved, reaction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { type Entity, watchForChildrenOfEntityInjectionToken } from "../contracts.ts";
import { entitySourcesInjectable, isSameKind } from "./entity-tree.ts";
import { latestChildrenInjectable } from "./latest-children.ts";
import { branchesInjectable } from "./reading.ts";

/** Asks the sources of a parent's children that are dear to ask, until that is ended. */
export const followWatchedParentInjectable = make("follow-watched-parent", (di) => {
  const branches = di.inject(branchesInjectable);
  const sources = di.inject(entitySourcesInjectable);

  return (uid: string): (() => void) => {
    let stops: readonly Disposer[] = [];

    const stopAll = () => {
      for (const stop of stops) {
        stop();
      }

      stops = [];
    };

    const stopReaction = reaction(
      () => {
        // A uid that is not in the tree, or no longer, gives an empty list, which ends what was
        // followed. If it appears later, following begins then.
        const parent = branches.get().get(uid)?.entity;

        return parent
          ? sources
              .get()
              .filter(
                ({ source }) =>
                  source.onlyWhileWatched && isSameKind(source.forParentEntityKind, parent.get()),
              )
              .map(({ id, source }) => ({ id, source, parent }))
          : [];
      },
      (found) => {
        // If one source joins another, both are followed anew: the old ones end first, so none is
        // followed twice.
        stopAll();
        stops = found.map(({ id, source, parent }) =>
          di.inject(latestChildrenInjectable).follow(id, source, parent),
        );
      },
      {
        // The list is built anew at each change of the tree, and answers change the tree.
        // Comparing id, source and parent keeps an answer from restarting the very source it came
        // from.
        equals: (one, other) =>
          one.length === other.length &&
          one.every((asked, index) => comparer.shallow(asked, other[index])),
        fireImmediately: true,
      },
    );

    // The reaction ends first, so that it can't start anything after `stopAll`.
    return () => {
      stopReaction();
      stopAll();
    };
  };
});

export const watchedChildrenInjectable = getInjectable({
  id: "watched-children-of-entity",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, parentUid: string) => {
    const branches = di.inject(branchesInjectable);
    const followWatchedParent = di.inject(followWatchedParentInjectable);

    const children = computed(
      (): readonly Entity[] =>
        branches
          .get()
          .get(parentUid)
          ?.children.get()
          .map(({ entity }) => entity.get()) ?? [],
      { equals: comparer.shallow },
    );

    let stopFollowing = noop;
    onBecomeObserved(children, () => {
      stopFollowing = followWatchedParent(parentUid);
    });
    // The arrow looks up `stopFollowing` when it runs. Passing the variable itself would hand over
    // the `noop` it holds now.
    onBecomeUnobserved(children, () => stopFollowing());

    return children;
  },
});

export const watchForChildrenOfEntityInjectable = provide(
  watchForChildrenOfEntityInjectionToken,
  (di) => di.injectFactory(watchedChildrenInjectable),
);
