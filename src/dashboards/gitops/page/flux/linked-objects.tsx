/*
 * Shows a list of references as a table with linked names, or a text when the list is empty. The
 * references are plain data, so the objects need not be loaded. A row is identified by all four of
 * its parts, because objects of different kinds or namespaces may share a name.
 */
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

type LinkedObject = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly name: string;
  readonly namespace?: string | undefined;
};

const getColumns = (tab: ClusterTab): readonly DetailItemColumn<LinkedObject>[] => [
  { id: "kind", header: "Kind", size: 160, renderValue: ({ kind }) => kind },
  {
    id: "name",
    header: "Name",
    // Sorting needs the plain name, since the cell itself renders a link.
    getSortValue: ({ name }) => name,
    // An empty namespace, as for an object that belongs to the whole cluster, is turned into
    // undefined; `??` would let it through.
    renderValue: ({ apiVersion, kind, name, namespace }) =>
      toLink(apiVersion, kind, name, tab, namespace || undefined),
  },
  { id: "namespace", header: "Namespace", size: 150, renderValue: ({ namespace }) => namespace },
];

/** A table of objects of the cluster, whose names lead there. */
export const LinkedObjects = ({
  objects,
  emptyText,
  ...tab
}: ClusterTab & { readonly objects: readonly LinkedObject[]; readonly emptyText: string }) =>
  objects.length === 0 ? (
    <NoItemsDetailItem>{emptyText}</NoItemsDetailItem>
  ) : (
    <DetailItemTable
      items={objects}
      columns={getColumns(tab)}
      getRowId={({ apiVersion, kind, namespace, name }) =>
        [apiVersion, kind, namespace, name].join("/")
      }
      primaryColumnId="name"
    />
  );
