/*
 * Lets AI tools read the navigator's tree as a flat list and go to one of its items. The two
 * functions share the place of an item, its `kind` and `ids`: the first gives it out with each
 * item, and a caller hands it back to the second. Neither keeps state between calls, so a place is
 * looked up anew when it is used.
 */
import { subTreeInjectionToken } from "#catalog/navigator/contracts.ts";
import {
  type NavigatorPlace,
  navigateToNavigatorPlaceInjectionToken,
  placeOfEntityInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import type { Entity } from "#kube/entities/contracts.ts";

/**
 * One row of the flattened tree. The place is part of the row itself, so a caller can copy `kind`
 * and `ids` from it without another lookup.
 */
type Item = NavigatorPlace & {
  readonly name: string;
  readonly hasChildren: boolean;
  readonly level: number;
};

export const listNavigatorItemsFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<object, { readonly items: readonly Item[] }>()("list-navigator-items"),
  offeredIn: "every-conversation",
  description:
    "Tells what Ostrel's navigator shows at the left of its window: the tree of clusters, and of the pages of the clusters that are unfolded.",
  inputDescription: "Nothing: an empty object.",
  outputDescription:
    "`items`: the items from top to bottom, each with `name` (string), `level` (number, how deep in the tree), its place as `kind` (string) and `ids` (array of strings), and `hasChildren` (boolean, whether it has items under it). Only an item with nothing under it opens a page.",
  invoke: {
    consumptions: [placeOfEntityInjectionToken, subTreeInjectionToken],
    instantiate: (di) => () => async () => {
      const getPlace = di.inject(placeOfEntityInjectionToken)();
      const { children } = (await di.inject(subTreeInjectionToken)()).get();

      // Lists an item before its children, which keeps the order of the tree from top to bottom.
      // `hasChildren` comes from the entity's `subKind` and not from `branch.children`, so a
      // folder without children in the tree still has it as true.
      const list = (branch: Composite<Entity>, level: number): readonly Item[] => [
        {
          name: branch.value.metadata.name,
          level,
          ...getPlace(branch.value),
          hasChildren: branch.value.subKind === "folder",
        },
        ...branch.children.flatMap((child) => list(child, level + 1)),
      ];

      // Starts from the root's children, so the root itself isn't listed. With a folder A under
      // the root and a page B under A, the result is A at level 0, then B at level 1.
      return { items: children.flatMap((child) => list(child, 0)) };
    },
  },
});

export const navigateToNavigatorItemFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<NavigatorPlace>()("navigate-to-navigator-item"),
  offeredIn: "every-conversation",
  description:
    "Takes the user to an item of Ostrel's navigator, and shows the page that it opens. To show a cluster's list of a kind of resource, use navigate-to-resource-list instead.",
  inputDescription:
    "`kind` (string) and `ids` (array of strings): the item's place, as list-navigator-items gives it.",
  inputSchema: {
    required: ["kind", "ids"],
    properties: { kind: { type: "string" }, ids: { type: "array", items: { type: "string" } } },
  },
  outputDescription: "Nothing. Resolves once the user is there; fails when there is no such item.",
  invoke: {
    consumptions: [navigateToNavigatorPlaceInjectionToken],
    // Passes on `kind` and `ids` alone, whatever else the input holds. The result of the
    // navigation is returned as it is, so a rejection there reaches the tool that called.
    instantiate:
      (di) =>
      () =>
      ({ kind, ids }) =>
        di.inject(navigateToNavigatorPlaceInjectionToken)()({ kind, ids, activate: true }),
  },
});
