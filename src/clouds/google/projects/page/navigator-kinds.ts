/*
 * Declares the navigator items for Google Cloud, the root folder and the projects, and how the ids
 * of an item follow from its entity.
 */
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import {
  gkeNavigatorItemKind,
  gkeProjectKind,
  gkeProjectNavigatorItemKind,
  gkeRootKind,
} from "#clouds/google/contracts.ts";

const packageName = "@k8sostrel/gke-contracts";

export const gkeNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: gkeNavigatorItemKind,
  description: "The folder of the clusters that the user has in Google Cloud.",
  exportedAs: { packageName, exportName: "gkeNavigatorItemKind" },
  entityKinds: [gkeRootKind],
  // There is one root folder, so its kind alone identifies it.
  toIds: () => [],
});

export const gkeProjectNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: gkeProjectNavigatorItemKind,
  description: "A project of Google Cloud; its ids are the project's id.",
  exportedAs: { packageName, exportName: "gkeProjectNavigatorItemKind" },
  entityKinds: [gkeProjectKind],
  // A project whose entity id is "demo-1" gives ["demo-1"]. The return type keeps this a tuple of
  // one instead of an array of any length.
  toIds: ({ metadata }): [string] => [metadata.id],
});
