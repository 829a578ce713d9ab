/*
 * Defines the table of CustomResourceDefinitions, with the resource kind shown as a link to the
 * objects of that kind. Rows come from the store of the definitions, and the other three columns
 * are plain values read by getters.
 */
import {
  CustomResourceDefinition,
  customResourceDefinitionStoreInjectionToken,
} from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { customResourceDefinitionsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { listLinkLook } from "#resources/lists/page/reference-links.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { DefinedObjectsLink } from "./defined-objects-link.tsx";

export const customResourceDefinitionsItemListBunch = getKindList({
  id: customResourceDefinitionsTableKind,
  kindClass: CustomResourceDefinition,
  storeInjectionToken: customResourceDefinitionStoreInjectionToken,
  columns: [
    {
      ...toListColumn<CustomResourceDefinition>([
        "Resource",
        180,
        (definition) => definition.getResourceKind(),
      ]),
      // Stands after the spread, so the link replaces any content that the tuple brings while the
      // rest of the column stays. The cluster comes from the second argument, as the link has to
      // know where to look.
      content: (definition, { clusterId }: ClusterTab) => (
        <DefinedObjectsLink definition={definition} clusterId={clusterId} {...listLinkLook} />
      ),
    },
    ["Group", 220, (definition) => definition.getGroup()],
    ["Version", 100, (definition) => definition.getVersion()],
    ["Scope", 110, (definition) => definition.getScope()],
  ],
});

/**
 * Taken from the list, so that the id and the column token cannot drift apart from it.
 */
export const customResourceDefinitionsTableId = customResourceDefinitionsItemListBunch.kind;
export const customResourceDefinitionsColumnInjectionToken =
  customResourceDefinitionsItemListBunch.contributables.columnInjectionToken;
