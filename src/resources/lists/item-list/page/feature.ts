/*
 * Registers the parts of the item list table with the container, behind the elements feature and a
 * list feature that itself registers nothing.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as itemListTable from "./item-list-table.tsx";

export const itemListFeature = getFeature({ id: "item-list", register: () => {} });

export const itemListTableFeature = getFeature({
  id: "item-list-table",
  register: (di) => registerInjectablesFromModules(di, [itemListTable]),
  dependencies: [elementComponentFeature, itemListFeature],
});
