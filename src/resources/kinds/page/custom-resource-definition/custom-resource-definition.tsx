/*
 * Describes how CustomResourceDefinitions appear, both as a list and in the details of a single
 * one. Both parts are built from the same kind bunch, which ties them to one kind of object. The
 * list also yields the tokens for its columns, its tab and the navigation to it. In both places a
 * link leads from a definition to the objects that it defines.
 */
import type { CustomResourceColumnDefinition } from "kubernetes-types/apiextensions/v1.d.ts";
import {
  type CustomResourceDefinition,
  customResourceDefinitionKindBunch,
} from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { customResourceDefinitionPrinterColumnsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges, toConditions } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { listLinkLook } from "#resources/lists/page/reference-links.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { DefinedObjectsLink } from "./defined-objects-link.tsx";

export const customResourceDefinitionsItemListBunch = getKindList(
  customResourceDefinitionKindBunch,
  {
    columns: [
      {
        ...toListColumn<CustomResourceDefinition>([
          "Resource",
          180,
          (definition) => definition.getResourceKind(),
        ]),
        // Overrides any content that comes from the spread, so the cell is a link instead of plain
        // text.
        content: (definition, { clusterId }: ClusterTab) => (
          <DefinedObjectsLink definition={definition} clusterId={clusterId} {...listLinkLook} />
        ),
      },
      ["Group", 220, (definition) => definition.getGroup()],
      ["Version", 100, (definition) => definition.getVersion()],
      ["Scope", 110, (definition) => definition.getScope()],
    ],
  },
);

/**
 * The kind is exported under two names that hold the same value, so either can be used to refer to
 * this table.
 */
export const {
  kind: customResourceDefinitionsTableId,
  kind: customResourceDefinitionsTableKind,
  columnInjectionToken: customResourceDefinitionsColumnInjectionToken,
  showTabBunch: showCustomResourceDefinitionsTabBunch,
  showTabInjectionToken: showCustomResourceDefinitionsTabInjectionToken,
  navigationTargetKind: customResourceDefinitionsNavigationTargetKind,
  navigateToInjectionToken: navigateToCustomResourceDefinitionsInjectionToken,
} = customResourceDefinitionsItemListBunch;

type Column = CustomResourceColumnDefinition;

/**
 * Columns of the small table in the details, where each row is one printer column of the
 * definition. The path is shown as the definition states it, not evaluated against an object.
 */
const columns = [
  { id: "name", header: "Name", renderValue: ({ name }: Column) => name },
  { id: "type", header: "Type", size: 100, renderValue: ({ type }: Column) => type },
  { id: "path", header: "JSON Path", renderValue: ({ jsonPath }: Column) => jsonPath },
];

/**
 * Each version becomes one badge, made of its name and the remarks that apply; the false parts are
 * filtered out before the join. A stored and served "v1" reads "v1 (stored)", and a "v1beta1" that
 * is neither reads "v1beta1 (not served)". Versions, names, conversion and status are read with
 * optional chaining, so a definition that lacks one of them still gets its details.
 */
export const customResourceDefinitionDetailsInjectable = getKindDetails(
  customResourceDefinitionKindBunch,
  {
    firstRows: [
      ["Group", ({ object }) => object.getGroup()],
      [
        "Versions",
        ({ object }) =>
          toBadges(
            object.spec.versions?.map(({ name, served, storage }) =>
              [name, storage && "(stored)", !served && "(not served)"].filter(Boolean).join(" "),
            ),
          ),
      ],
      ["Scope", ({ object }) => object.getScope()],
    ],
    rows: [
      [
        "Kind",
        ({ object, clusterId }) => (
          <DefinedObjectsLink definition={object} clusterId={clusterId} $color="link" />
        ),
      ],
      ["Plural Name", ({ object }) => object.getPluralName()],
      ["Short Names", ({ object }) => object.spec.names?.shortNames],
      ["Conversion", ({ object }) => object.spec.conversion?.strategy],
      ["Conditions", ({ object }) => toConditions(object.status?.conditions)],
    ],
    sections: [
      {
        title: "Additional Printer Columns",
        orderNumber: 10,
        // A definition without printer columns shows no section at all, rather than a heading over
        // an empty table. The rows below are identified by the name of the column.
        isVisible: (definition) => definition.getPrinterColumns().length > 0,
        Component: replaceable(
          customResourceDefinitionPrinterColumnsComponentInjectionToken,
          ({ object }) => (
            <DetailItemTable
              items={object.getPrinterColumns()}
              columns={columns}
              getRowId={({ name }) => name}
            />
          ),
        ),
      },
    ],
  },
);
