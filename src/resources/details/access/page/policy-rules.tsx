/*
 * Draws the rules that an object returns from `getRules` as a table with one row for each rule, or
 * a single line when there are none. Whether there is a column for names is decided once for the
 * whole table, and head and rows both follow that decision, which keeps their cells aligned.
 */
import type { PolicyRule } from "kubernetes-types/rbac/v1.d.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { Table, TableHead, TableRow } from "#ui/components/table-legacy/table.tsx";
import { TableCell } from "#ui/components/table-legacy/table-cell.tsx";

type WithRules = KubeObject & { readonly getRules: () => readonly PolicyRule[] };

/** Resources have the longest names. */
const wide = { flexGrow: 1.5 };

/** What a role allows. Nothing of it is cut off, however long it is. */
const Rules = ({ object }: DetailsProps<WithRules>) => {
  const rules = object.getRules();
  // One rule with `resourceNames` is enough for the column; the other rows then get an empty cell.
  const hasNames = rules.some(({ resourceNames }) => resourceNames);

  return rules.length === 0 ? (
    <NoItemsDetailItem>No rules</NoItemsDetailItem>
  ) : (
    <Table
      items={rules}
      renderRow={({ resources = [], nonResourceURLs = [], verbs, apiGroups = [], ...rule }) => (
        <TableRow
          key={JSON.stringify([resources, nonResourceURLs, verbs, apiGroups, rule])}
          $style={{ alignItems: "flex-start" }}
          $font={{ forceWrap: true }}
        >
          <TableCell $style={wide}>{[...resources, ...nonResourceURLs].join(", ")}</TableCell>
          <TableCell>{verbs.join(", ")}</TableCell>
          <TableCell>{apiGroups.map((group) => group || "core").join(", ")}</TableCell>
          {hasNames && <TableCell>{rule.resourceNames?.join(", ")}</TableCell>}
        </TableRow>
      )}
    >
      <TableHead>
        <TableCell $style={wide}>Resources</TableCell>
        <TableCell>Verbs</TableCell>
        <TableCell>API Groups</TableCell>
        {hasNames && <TableCell>Names</TableCell>}
      </TableHead>
    </Table>
  );
};

export const rulesSection = { title: "Rules", orderNumber: 10, Component: Rules };
