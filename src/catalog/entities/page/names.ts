/*
 * Resolves the name and the line colour of an entity from the first registration that matches it.
 * Both kinds of name go through getEntityDisplayNameInjectable and differ in the isContextFree
 * flag: the contextual one is a plain function of an entity, the context-free one a computed for a
 * uid. Registrations are read at the moment of asking, so a MobX computed or observer that asks
 * also follows changes in them.
 */
import { computed } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  type Entity,
  getEntityInjectionToken,
  matchingRegistrationFor,
} from "#kube/entities/contracts.ts";
import {
  entityContextFreeDisplayNameInjectionToken,
  entityContextualDisplayNameInjectionToken,
  entityDisplayNameRegistrationInjectionToken,
  entityLineColorInjectionToken,
  entityLineColorRegistrationInjectionToken,
} from "../contracts.ts";

export const getEntityDisplayNameInjectable = make("get-entity-display-name", (di) => {
  const registrations = di.inject(computedInjectManyInjectionToken)(
    entityDisplayNameRegistrationInjectionToken,
  );

  // Only null and undefined fall through to metadata.name; an empty string from getDisplayName is
  // returned as it is.
  return (entity: Entity, isContextFree: boolean) =>
    registrations
      .get()
      .find(matchingRegistrationFor(entity))
      ?.getDisplayName(entity, isContextFree) ?? entity.metadata.name;
});

export const entityContextualDisplayNameInjectable = provide(
  entityContextualDisplayNameInjectionToken,
  (di) => (entity) => di.inject(getEntityDisplayNameInjectable)(entity, false),
);

export const entityContextFreeDisplayNameInjectable = getInjectable({
  id: "entity-context-free-display-name",
  injectionToken: entityContextFreeDisplayNameInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The uid is the key of the lifecycle, so those who ask about one entity share one computed.
  instantiate: (di, uid: string) => {
    const entity = di.inject(getEntityInjectionToken)(uid);
    const getDisplayName = di.inject(getEntityDisplayNameInjectable);

    return computed(() => {
      const current = entity.get();

      // No entity for the uid gives a placeholder instead of an error, and the name follows once
      // the entity is there.
      return current ? getDisplayName(current, true) : "??";
    });
  },
});

export const entityLineColorInjectable = provide(entityLineColorInjectionToken, (di) => {
  const registrations = di.inject(computedInjectManyInjectionToken)(
    entityLineColorRegistrationInjectionToken,
  );

  return (entity) =>
    entity && registrations.get().find(matchingRegistrationFor(entity))?.getColor(entity);
});
