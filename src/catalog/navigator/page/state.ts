import { computed, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { type Entity, rootEntity } from "#kube/entities/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

/** The nodes that the user has open, also after a restart. */
export const openNodesInjectable = make("navigator-open-nodes", (di) => {
  const openNodes = observable.set<string>([], { deep: false });
  const persisted = di.inject(getPersistedInjectionToken)(["navigator", "open-nodes"], openNodes);

  return {
    openNodes,
    isLoaded: computed(() => persisted.reactive.current() !== undefined),
    untilLoaded: async () => {
      await persisted.promise();
    },
  };
});

/** Nodes whose children are followed though they may not be open. */
export const watchedNodesInjectable = make("navigator-watched-nodes", () => {
  const watchersByUid = observable.map<string, number>();

  const count = (uid: string, difference: 1 | -1) =>
    runInAction(() => {
      const watchers = (watchersByUid.get(uid) ?? 0) + difference;

      if (watchers > 0) {
        watchersByUid.set(uid, watchers);
      } else {
        watchersByUid.delete(uid);
      }
    });

  return {
    has: (uid: string): boolean => watchersByUid.has(uid),
    /** Gives the function that ends it. */
    watch: (uid: string) => {
      count(uid, 1);

      return () => count(uid, -1);
    },
  };
});

/** From the root to the entity that the user has drilled into. */
export const drilledPathInjectable = make("navigator-drilled-path", () =>
  observable.box<readonly Entity[]>([rootEntity], { deep: false }),
);
