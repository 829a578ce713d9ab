/*
 * Answers main's questions about entities from the tree. The tree is flattened into a map by uid,
 * that into a list, and the list is grouped by kind; the injectables for the contracts' tokens
 * read from these. Each step is a computed on the one before, so a change in the tree reaches them
 * all.
 */
import { comparer, computed } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycleForObject,
  make,
  provide,
} from "#core/container/injectable.ts";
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
export const branchesInjectable = make("entity-branches", (di) => {
  const tree = di.inject(entityTreeInjectable);

  return computed(() => {
    const branches = new Map<string, Branch>();

    // Goes depth first: a root with A and B, where A holds A1, gives root, A, A1, B. It reads all
    // entities and children, so any change among them makes a new map.
    const add = (branch: Branch) => {
      branches.set(branch.entity.get().metadata.uid, branch);
      branch.children.get().forEach(add);
    };

    add(tree);

    return branches;
  });
});

export const allEntitiesInjectable = make("all-entities", (di) => {
  const branches = di.inject(branchesInjectable);

  return computed(() => [...branches.get().values()].map(({ entity }) => entity.get()));
});

export const entitiesByKindInjectable = make("entities-by-kind", (di) => {
  const entities = di.inject(allEntitiesInjectable);

  return computed(() => Map.groupBy(entities.get(), toKindKey));
});

/**
 * Main has the tree at hand, so this is `loaded` from the start, unlike in a window, where it
 * begins as loading.
 */
export const entitiesInjectable = provide(entitiesInjectionToken, (di) => {
  const entities = di.inject(allEntitiesInjectable);

  return computed(() => loaded<readonly Entity[]>(entities.get()));
});

export const entitiesWithKindInjectable = getInjectable({
  id: "entities-with-kind",
  injectionToken: entitiesWithKindInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<EntityKind>()("apiVersion", "kind")(),
  instantiate: (di, kind: EntityKind) => {
    const entities = di.inject(entitiesByKindInjectable);

    // The groups are made anew with any change in the catalog. The shallow comparison keeps that
    // from readers of a kind whose entities stayed the same objects.
    return computed((): readonly Entity[] => entities.get().get(toKindKey(kind)) ?? [], {
      equals: comparer.shallow,
    });
  },
});

export const getEntitiesInjectable = provide(
  getEntitiesInjectionToken,
  (di) => (kind: EntityKind) => di.inject(entitiesWithKindInjectionToken, kind),
);

/**
 * A single answer, not something to follow. It is a promise because windows get theirs through a
 * channel.
 */
export const requestEntitiesWithKindInjectable = provide(
  requestEntitiesWithKindInjectionToken,
  (di) => async (kind: EntityKind) =>
    asNonReactive(di.inject(entitiesWithKindInjectionToken, kind)),
);
