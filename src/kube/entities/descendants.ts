/*
 * Derives an entity and all below it from the flat list of the catalog, in one computed for each
 * uid. The request waits for that computed to load and answers once.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { isLoading, loaded, loading, waitUntilLoaded } from "#core/utilities/reactive/loadable.ts";
import {
  descendantEntitiesInjectionToken,
  type Entity,
  entitiesInjectionToken,
  requestDescendantEntitiesInjectionToken,
} from "./contracts.ts";

export const descendantEntitiesInjectable = getInjectable({
  id: "descendant-entities",
  injectionToken: descendantEntitiesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, uid: string) => {
    const entities = di.inject(entitiesInjectionToken);

    return computed(() => {
      const all = entities.get();
      const entity = isLoading(all)
        ? undefined
        : all.value.find(({ metadata }) => metadata.uid === uid);

      // An unknown uid counts as loading too, so a request waits for the entity to appear.
      if (isLoading(all) || !entity) {
        return loading();
      }

      // Starts with the entity itself. Asked for `a` among root, a, in-a, b, it takes in-a, whose
      // parent is in the map, but not b, whose parent is the root.
      const found = new Map<string | null, Entity>([[uid, entity]]);

      // One pass finds them all, since each entity stands after its parent.
      for (const candidate of all.value) {
        if (found.has(candidate.metadata.parentId)) {
          found.set(candidate.metadata.uid, candidate);
        }
      }

      return loaded([...found.values()]);
    });
  },
});

export const requestDescendantEntitiesInjectable = provide(
  requestDescendantEntitiesInjectionToken,
  (di) => (uid: string) => waitUntilLoaded(di.inject(descendantEntitiesInjectionToken, uid)),
);
