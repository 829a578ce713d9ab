/*
 * Describes two parts of a binding's details: a row with a link to its role, and a read-only table
 * of its subjects. Both take the cluster tab from the props, as links need it.
 */
import type { Subject } from "kubernetes-types/rbac/v1.d.ts";
import { type Binding, getSubjectHash } from "#kube/kinds/binding/binding.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { toLink } from "#resources/details/page/values.tsx";

// What both kinds of bindings show: whom they give the rights of which role

export const roleRow = [
  "Role",
  ({ object, ...tab }: DetailsProps<Binding>) => {
    const { apiGroup, kind, name } = object.roleRef;
    // A Role lives in the namespace of its binding; a ClusterRole has none, so its link goes
    // without.
    const namespace = kind === "Role" ? object.getNs() : undefined;

    return (
      <>
        {kind} {toLink(`${apiGroup}/v1`, kind, name, tab, namespace)}
      </>
    );
  },
] as const;

const getColumns = (tab: ClusterTab) => [
  { id: "kind", header: "Type", size: 130, renderValue: ({ kind }: Subject) => kind },
  {
    id: "name",
    header: "Name",
    // Users and groups are mere names in Kubernetes, with no object to link to. Only service
    // accounts get a link.
    renderValue: ({ kind, name, namespace }: Subject) =>
      kind === "ServiceAccount" ? toLink("v1", kind, name, tab, namespace) : name,
  },
  {
    id: "namespace",
    header: "Namespace",
    renderValue: ({ namespace }: Subject) => namespace ?? "-",
  },
];

export const subjectsSection = {
  title: "Bindings",
  orderNumber: 10,
  Component: ({ object, ...tab }: DetailsProps<Binding>) => (
    <DetailItemTable
      items={object.getSubjects()}
      columns={getColumns(tab)}
      getRowId={getSubjectHash}
    />
  ),
};
