/*
 * Lists tolerations in a table, one per row, with columns that read straight from the fields of
 * each.
 */
import type { Toleration } from "kubernetes-types/core/v1.d.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";

const columns = [
  { id: "key", header: "Key", renderValue: ({ key }: Toleration) => key },
  {
    id: "operator",
    header: "Operator",
    size: 100,
    // Kubernetes takes "Equal" when no operator is given.
    renderValue: ({ operator = "Equal" }: Toleration) => operator,
  },
  { id: "value", header: "Value", size: 120, renderValue: ({ value }: Toleration) => value },
  { id: "effect", header: "Effect", size: 130, renderValue: ({ effect }: Toleration) => effect },
  {
    id: "seconds",
    header: "Seconds",
    size: 90,
    // Blank when not set, which for the effect NoExecute means that the pod may stay without
    // limit.
    renderValue: ({ tolerationSeconds }: Toleration) => tolerationSeconds,
  },
];

/** Which taints of nodes pods put up with. */
export const TolerationsTable = ({
  tolerations,
}: {
  /**
   * Tolerations have no name, and a key may be absent or repeated, so the whole object as JSON
   * identifies its row.
   */
  readonly tolerations: readonly Toleration[];
}) => (
  <DetailItemTable
    items={tolerations}
    columns={columns}
    getRowId={(toleration) => JSON.stringify(toleration)}
    primaryColumnId="key"
  />
);
