/*
 * Declares two kinds of navigator items, the folder of spaces and the space itself, and ties each
 * to its entity kind and to the package and export name under which it is published.
 */
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import {
  cohesaNavigatorItemKind,
  ostrelSpaceKind,
  ostrelSpaceNavigatorItemKind,
  ostrelSpacesRootKind,
} from "#spaces/catalog/contracts.ts";

const packageName = "@k8sostrel/ostrel-spaces-contracts";

export const cohesaNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: cohesaNavigatorItemKind,
  description: "The folder of the spaces that the user shares clusters in.",
  exportedAs: { packageName, exportName: "cohesaNavigatorItemKind" },
  entityKinds: [ostrelSpacesRootKind],
  // The folder's item carries no ids, so nothing in it tells one folder from another.
  toIds: () => [],
});

export const ostrelSpaceNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: ostrelSpaceNavigatorItemKind,
  description: "A space, in which a team shares clusters; its ids are the space's id.",
  exportedAs: { packageName, exportName: "ostrelSpaceNavigatorItemKind" },
  entityKinds: [ostrelSpaceKind],
  // The return type keeps this a tuple of exactly one id, where inference would give string[].
  toIds: ({ metadata }): [string] => [metadata.id],
});
