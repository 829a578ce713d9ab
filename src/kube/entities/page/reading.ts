/*
 * Answers the same questions in a window as main's own `reading.ts`, by asking main. What can be
 * followed comes through computed channels, which show a pending value until main has answered;
 * the rest are single requests. No entity is computed here, so both sides have to agree on the
 * channels and on the form of their keys.
 */
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycleForObject,
  provide,
} from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  requestChannelRequesterForInjectionToken,
} from "#core/messaging/contracts.ts";
import { loading } from "#core/utilities/reactive/loadable.ts";
import {
  type Entity,
  type EntityKind,
  entitiesChannel,
  entitiesInjectionToken,
  entitiesWithKindChannel,
  entitiesWithKindInjectionToken,
  getCurrentEntityStateChannel,
  getCurrentEntityStateInjectionToken,
  getEntitiesChannel,
  getEntitiesInjectionToken,
  getEntityChannel,
  getEntityInjectionToken,
  getPathFromRootChannel,
  getPathFromRootInjectionToken,
  requestEntitiesWithKindChannel,
  requestEntitiesWithKindInjectionToken,
  toKindKey,
  unansweredChildren,
  watchForChildrenOfEntityChannel,
  watchForChildrenOfEntityInjectionToken,
} from "../contracts.ts";

/**
 * Shared by all kinds, so a list that waits for its answer is the same array at each read. Readers
 * can't tell it from a kind without entities.
 */
const noEntities: readonly Entity[] = [];
const loadingEntities = loading();

/**
 * The channel has no key, so following is set up right here and all readers share it.
 */
export const entitiesInjectable = provide(entitiesInjectionToken, (di) =>
  di.inject(followComputedChannelInjectionToken)({
    channel: entitiesChannel,
    pendingValue: loadingEntities,
  })(),
);

export const entitiesWithKindInjectable = getInjectable({
  id: "entities-with-kind",
  injectionToken: entitiesWithKindInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<EntityKind>()("apiVersion", "kind")(),
  // The channel is keyed by the string of `toKindKey`, the same by which main groups its entities,
  // and not by the object.
  instantiate: (di, kind: EntityKind) =>
    di.inject(followComputedChannelInjectionToken)({
      channel: entitiesWithKindChannel,
      pendingValue: noEntities,
    })(toKindKey(kind)),
});

/**
 * The channel's follower is made once, and each call then follows the key of its kind.
 */
export const getEntitiesInjectable = provide(getEntitiesInjectionToken, (di) => {
  const follow = di.inject(followComputedChannelInjectionToken)({
    channel: getEntitiesChannel,
    pendingValue: noEntities,
  });

  return (kind: EntityKind) => follow(toKindKey(kind));
});

/**
 * Reads as undefined until main has answered, so callers must expect that also for an entity that
 * exists.
 */
export const getEntityInjectable = provide(getEntityInjectionToken, (di) => {
  const follow = di.inject(followComputedChannelInjectionToken)({
    channel: getEntityChannel,
    pendingValue: undefined,
  });

  return (uid: string) => follow(uid);
});

export const watchForChildrenOfEntityInjectable = provide(
  watchForChildrenOfEntityInjectionToken,
  (di) => {
    // Pending here is `unansweredChildren` and not the empty list, so that waiting need not look
    // like a parent without children.
    const follow = di.inject(followComputedChannelInjectionToken)({
      channel: watchForChildrenOfEntityChannel,
      pendingValue: unansweredChildren,
    });

    return (parentUid: string) => follow(parentUid);
  },
);

export const requestEntitiesWithKindInjectable = provide(
  requestEntitiesWithKindInjectionToken,
  (di) => {
    const request = di.inject(requestChannelRequesterForInjectionToken)(
      requestEntitiesWithKindChannel,
    );

    // Callers may pass a whole entity as the kind; just these two strings are sent to main.
    return ({ apiVersion, kind }: EntityKind) => request({ apiVersion, kind });
  },
);

/**
 * Asked once for each call: the path does not follow later changes of the tree.
 */
export const getPathFromRootInjectable = getChannelRequesterInjectable({
  id: "get-path-from-root",
  injectionToken: getPathFromRootInjectionToken,
  channel: getPathFromRootChannel,
});

export const getCurrentEntityStateInjectable = getChannelRequesterInjectable({
  id: "get-current-entity-state",
  injectionToken: getCurrentEntityStateInjectionToken,
  channel: getCurrentEntityStateChannel,
});
