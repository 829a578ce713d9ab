import { comparer, computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { loaded } from "#core/utilities/reactive/loadable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import {
  type Entity,
  type EntityKind,
  entitiesInjectionToken,
  entitiesWithKindInjectionToken,
  getEntitiesInjectionToken,
  requestEntitiesWithKindInjectionToken,
  toKindKey,
} from "../contracts.ts";
import { type Branch, entityTreeInjectable } from "./entity-tree.ts";

/** Every branch by the uid of its entity, each after its parent. */
export const branchesInjectable = getInjectable({
  id: "entity-branches",
  instantiate: (di) => {
    const tree = di.inject(entityTreeInjectable);

    return computed(() => {
      const branches = new Map<string, Branch>();

      const add = (branch: Branch) => {
        branches.set(branch.entity.get().metadata.uid, branch);
        branch.children.get().forEach(add);
      };

      add(tree);

      return branches;
    });
  },
});

export const allEntitiesInjectable = getInjectable({
  id: "all-entities",
  instantiate: (di) => {
    const branches = di.inject(branchesInjectable);

    return computed(() => [...branches.get().values()].map(({ entity }) => entity.get()));
  },
});

export const entitiesByKindInjectable = getInjectable({
  id: "entities-by-kind",
  instantiate: (di) => {
    const entities = di.inject(allEntitiesInjectable);

    return computed(() => Map.groupBy(entities.get(), toKindKey));
  },
});

export const entitiesInjectable = getInjectable({
  id: "entities",
  injectionToken: entitiesInjectionToken,
  instantiate: (di) => {
    const entities = di.inject(allEntitiesInjectable);

    return computed(() => loaded<readonly Entity[]>(entities.get()));
  },
});

export const entitiesWithKindInjectable = getInjectable({
  id: "entities-with-kind",
  injectionToken: entitiesWithKindInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<EntityKind>()("apiVersion", "kind")(),
  instantiate: (di, kind: EntityKind) => {
    const entities = di.inject(entitiesByKindInjectable);

    return computed((): readonly Entity[] => entities.get().get(toKindKey(kind)) ?? [], {
      equals: comparer.shallow,
    });
  },
});

export const getEntitiesInjectable = getInjectable({
  id: "get-entities",
  injectionToken: getEntitiesInjectionToken,
  instantiate: (di) => (kind: EntityKind) => di.inject(entitiesWithKindInjectionToken, kind),
});

export const requestEntitiesWithKindInjectable = getInjectable({
  id: "request-entities-with-kind",
  injectionToken: requestEntitiesWithKindInjectionToken,
  instantiate: (di) => async (kind: EntityKind) =>
    asNonReactive(di.inject(entitiesWithKindInjectionToken, kind)),
});
