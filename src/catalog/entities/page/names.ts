import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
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

export const getEntityDisplayNameInjectable = getInjectable({
  id: "get-entity-display-name",
  instantiate: (di) => {
    const registrations = di.inject(computedInjectManyInjectionToken)(
      entityDisplayNameRegistrationInjectionToken,
    );

    return (entity: Entity, isContextFree: boolean) =>
      registrations
        .get()
        .find(matchingRegistrationFor(entity))
        ?.getDisplayName(entity, isContextFree) ?? entity.metadata.name;
  },
});

export const entityContextualDisplayNameInjectable = getInjectable({
  id: "entity-contextual-display-name",
  injectionToken: entityContextualDisplayNameInjectionToken,
  instantiate: (di) => (entity) => di.inject(getEntityDisplayNameInjectable)(entity, false),
});

export const entityContextFreeDisplayNameInjectable = getInjectable({
  id: "entity-context-free-display-name",
  injectionToken: entityContextFreeDisplayNameInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, uid: string) => {
    const entity = di.inject(getEntityInjectionToken)(uid);
    const getDisplayName = di.inject(getEntityDisplayNameInjectable);

    return computed(() => {
      const current = entity.get();

      return current ? getDisplayName(current, true) : "??";
    });
  },
});

export const entityLineColorInjectable = getInjectable({
  id: "entity-line-color",
  injectionToken: entityLineColorInjectionToken,
  instantiate: (di) => {
    const registrations = di.inject(computedInjectManyInjectionToken)(
      entityLineColorRegistrationInjectionToken,
    );

    return (entity) =>
      entity && registrations.get().find(matchingRegistrationFor(entity))?.getColor(entity);
  },
});
