import {
  type NavigatorPlace,
  placeOfEntityInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import type { Entity, EntityKind } from "#kube/entities/contracts.ts";
import { navigatorKindsInjectable } from "./kinds.ts";

const itemEntityPrefix = "navigator-item:";

/** The kind of the entities that stand for the items of a kind. */
export const toItemEntityKind = (kindId: string): string => `${itemEntityPrefix}${kindId}`;

/** Whether it stands for an item of a kind that is none of the catalog's. */
export const isItemEntity = ({ kind }: EntityKind): boolean => kind.startsWith(itemEntityPrefix);

const entityPlacePrefix = "entity/";

/** The uid of the entity, for the place of one that is no item. */
export const entityUidOf = ({ kind, ids }: NavigatorPlace): string | undefined =>
  kind.startsWith(entityPlacePrefix) ? (ids[0] ?? "") : undefined;

export const getPlaceInjectable = provide(placeOfEntityInjectionToken, (di) => {
  const { legacyKindOf } = di.inject(navigatorKindsInjectable);

  return (entity: Entity): NavigatorPlace => {
    if (isItemEntity(entity)) {
      const [kind = "", ...ids] = JSON.parse(entity.metadata.uid) as readonly string[];

      return { kind, ids };
    }

    const legacyKind = legacyKindOf(entity);

    return legacyKind
      ? { kind: legacyKind.kindId, ids: legacyKind.toIds(entity) }
      : { kind: `${entityPlacePrefix}${entity.kind}`, ids: [entity.metadata.uid] };
  };
});
