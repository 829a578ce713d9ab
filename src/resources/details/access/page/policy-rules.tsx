import type { PolicyRule } from "kubernetes-types/rbac/v1.d.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";

const columns = [
  {
    id: "resources",
    header: "Resources",
    renderValue: ({ resources = [], nonResourceURLs = [] }: PolicyRule) =>
      [...resources, ...nonResourceURLs].join(", "),
  },
  { id: "verbs", header: "Verbs", renderValue: ({ verbs }: PolicyRule) => verbs.join(", ") },
  {
    id: "groups",
    header: "API Groups",
    renderValue: ({ apiGroups = [] }: PolicyRule) =>
      apiGroups.map((group) => group || "core").join(", "),
  },
  {
    id: "names",
    header: "Names",
    renderValue: ({ resourceNames = [] }: PolicyRule) => resourceNames.join(", "),
  },
];

type WithRules = KubeObject & { readonly getRules: () => readonly PolicyRule[] };

/** What a role allows. */
export const rulesSection = {
  title: "Rules",
  orderNumber: 10,
  Component: ({ object }: DetailsProps<WithRules>) => (
    <DetailItemTable
      items={object.getRules()}
      columns={columns}
      getRowId={(rule) => JSON.stringify(rule)}
    />
  ),
};
