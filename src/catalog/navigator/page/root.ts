/*
 * Declares the root entity as a legacy kind of navigator item, and sets the order of what stands
 * directly under it.
 */
import {
  defaultOrderingInjectionToken,
  sortChildrenHandlerRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { rootEntity } from "#kube/entities/contracts.ts";
import { rootNavigatorItemKind } from "../contracts.ts";
import { isItemEntity } from "./places.ts";

export const rootNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: rootNavigatorItemKind,
  description: "The navigator itself, above all that stands at the top.",
  entityKinds: [rootEntity.kind],
  // There is a single root, so its place needs no ids to tell it from others.
  toIds: () => [],
});

/** Puts what features add below the clusters. */
export const sortTopOfNavigatorInjectable = getInjectable({
  id: "sort-top-of-navigator",
  injectionToken: sortChildrenHandlerRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: rootEntity.apiVersion,
    kind: rootEntity.kind,
    // An ordinary entity against an item entity gives 0 - 1 = -1 and comes first. Two of the same
    // sort give 0, which is falsy, so the default ordering decides between them.
    compare: (one, other) =>
      Number(isItemEntity(one)) - Number(isItemEntity(other)) ||
      di.inject(defaultOrderingInjectionToken)(one, other),
  }),
});
