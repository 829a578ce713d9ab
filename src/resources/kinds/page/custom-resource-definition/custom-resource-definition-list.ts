/*
 * Defines the table of CustomResourceDefinitions, which takes its rows from their store and its
 * four columns from getters of the definition.
 */
import {
  CustomResourceDefinition,
  customResourceDefinitionStoreInjectionToken,
} from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import { customResourceDefinitionsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const customResourceDefinitionsItemListBunch = getKindList({
  id: customResourceDefinitionsTableKind,
  kindClass: CustomResourceDefinition,
  storeInjectionToken: customResourceDefinitionStoreInjectionToken,
  columns: [
    ["Resource", 180, (definition) => definition.getResourceKind()],
    ["Group", 220, (definition) => definition.getGroup()],
    ["Version", 100, (definition) => definition.getVersion()],
    ["Scope", 110, (definition) => definition.getScope()],
  ],
});

/**
 * Both names are read from the list itself, so whatever is registered through them belongs to the
 * same table as the columns above.
 */
export const customResourceDefinitionsTableId = customResourceDefinitionsItemListBunch.kind;
export const customResourceDefinitionsColumnInjectionToken =
  customResourceDefinitionsItemListBunch.contributables.columnInjectionToken;
