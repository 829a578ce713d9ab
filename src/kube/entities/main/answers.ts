/*
 * Answers in main what windows ask about the catalog. Computed channels get a computed that the
 * window can follow, while request channels are answered once, with what holds at that moment.
 * Single entities and paths are looked up in the map of branches by uid, the rest comes from the
 * shared injection tokens.
 */
import { computed } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import {
  type EntityKind,
  entitiesChannel,
  entitiesInjectionToken,
  entitiesWithKindChannel,
  entitiesWithKindInjectionToken,
  getCurrentEntityStateChannel,
  getEntitiesChannel,
  getEntityChannel,
  getPathFromRootChannel,
  requestEntitiesWithKindChannel,
  requestEntitiesWithKindInjectionToken,
  watchForChildrenOfEntityChannel,
  watchForChildrenOfEntityInjectionToken,
} from "../contracts.ts";
import { branchesInjectable } from "./reading.ts";

const fromKindKey = (key: string): EntityKind => {
  const [kind = "", ...rest] = key.split("@@@@");

  return { kind, apiVersion: rest.join("@@@@") };
};

export const entitiesAnswerInjectable = getComputedChannelObserverInjectable(
  entitiesChannel,
  (di) => di.inject(entitiesInjectionToken),
);

export const entitiesWithKindAnswerInjectable = getComputedChannelObserverInjectable(
  entitiesWithKindChannel,
  (di, key) => di.inject(entitiesWithKindInjectionToken, fromKindKey(key)),
);

export const getEntitiesAnswerInjectable = getComputedChannelObserverInjectable(
  getEntitiesChannel,
  (di, key) => di.inject(entitiesWithKindInjectionToken, fromKindKey(key)),
);

export const getEntityAnswerInjectable = getComputedChannelObserverInjectable(
  getEntityChannel,
  (di, uid) => {
    const branches = di.inject(branchesInjectable);

    // Both the map and the entity are read within the computed, so it follows an entity that
    // appears, changes or goes away, and gives `undefined` while there is none.
    return computed(() => branches.get().get(uid)?.entity.get());
  },
);

export const childrenAnswerInjectable = getComputedChannelObserverInjectable(
  watchForChildrenOfEntityChannel,
  (di, uid) => di.inject(watchForChildrenOfEntityInjectionToken)(uid),
);

export const requestEntitiesWithKindAnswerInjectable = getRequestChannelListenerInjectable({
  channel: requestEntitiesWithKindChannel,
  getHandler: (di) => di.inject(requestEntitiesWithKindInjectionToken),
});

export const getPathFromRootAnswerInjectable = getRequestChannelListenerInjectable({
  channel: getPathFromRootChannel,
  getHandler: (di) => (uid) => {
    const branches = asNonReactive(di.inject(branchesInjectable));
    const path: string[] = [];

    // Climbs until the root, whose parent is `null`, and puts each uid in front: from `in-a` over
    // `a` to the root gives root, a, in-a.
    for (let next: string | null = uid; next !== null; ) {
      const branch = branches.get(next);

      // With an unknown uid on the way the path is empty, not cut short.
      if (!branch) {
        return [];
      }

      path.unshift(next);
      next = asNonReactive(branch.entity).metadata.parentId;
    }

    return path;
  },
});

/** Every entity as it is now. */
export const currentEntityStateAnswerInjectable = getRequestChannelListenerInjectable({
  channel: getCurrentEntityStateChannel,
  getHandler: (di) => () => asNonReactive(di.inject(entitiesInjectionToken)),
});
