/*
 * Builds lookups over the declared kinds of navigator items, current and legacy, and tells which
 * kind stands under which. The lookups are computed from the injected declarations, so they are
 * built anew when those change, and a reader inside a reaction or another computed follows along.
 */
import { computed } from "mobx";
import {
  getNavigatorItemKindId,
  type LegacyNavigatorItemKind,
  legacyNavigatorItemKindInjectionToken,
  type NavigatorItemKindDeclaration,
  navigatorItemKindInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { type EntityKind, entityApiVersion } from "#kube/entities/contracts.ts";

/** Which kinds of items there are, and what hangs under what. */
export const navigatorKindsInjectable = make("navigator-kinds", (di) => {
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  const declarations = computedInjectMany(navigatorItemKindInjectionToken);
  const legacyKinds = computedInjectMany(legacyNavigatorItemKindInjectionToken);

  // Should two declarations share an id, the later one wins, as the later entry of a Map replaces
  // the earlier.
  const declarationsById = computed(
    () => new Map(declarations.get().map((declaration) => [declaration.kindId, declaration])),
  );

  /** A parent is of the kind's own scope, or else of the application. */
  const getParentKindId = ({ parentKind, scopeIds }: NavigatorItemKindDeclaration) => {
    if (parentKind === undefined) {
      return undefined;
    }

    // The id within the kind's own scope is taken if such a kind is declared. Otherwise the id
    // without a scope is returned, with no check that a kind of that id exists.
    const ownKindId = getNavigatorItemKindId(parentKind, scopeIds);

    return declarationsById.get().has(ownKindId)
      ? ownKindId
      : getNavigatorItemKindId(parentKind, []);
  };

  // Kinds without a parent are grouped under undefined, which childKindsOf does not ask for, as it
  // takes a string.
  const childKinds = computed(() => Map.groupBy(declarations.get(), getParentKindId));

  const legacyKindsByEntityKind = computed(
    () =>
      new Map<string, LegacyNavigatorItemKind>(
        legacyKinds
          .get()
          .flatMap((legacyKind) => legacyKind.entityKinds.map((kind) => [kind, legacyKind])),
      ),
  );

  return {
    find: (kindId: string) => declarationsById.get().get(kindId),
    childKindsOf: (kindId: string) => childKinds.get().get(kindId) ?? [],
    parentKindIdOfKind: (kindId: string) => {
      const declaration = declarationsById.get().get(kindId);

      return declaration && getParentKindId(declaration);
    },
    findLegacyKind: (kindId: string) => legacyKinds.get().find((kind) => kind.kindId === kindId),
    /** The kind whose items are entities of this kind. */
    legacyKindOf: ({ apiVersion, kind }: EntityKind) =>
      apiVersion === entityApiVersion ? legacyKindsByEntityKind.get().get(kind) : undefined,
  };
});
