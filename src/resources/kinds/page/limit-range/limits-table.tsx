/*
 * Turns the limits of a limit range into a table with one row for each pair of type and resource.
 * The rows keep the whole limit item, and each value column looks up its own bound in it.
 */
import type { LimitRangeItem } from "kubernetes-types/core/v1.d.ts";
import type { LimitRange } from "#kube/kinds/limit-range/limit-range.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";

type Limit = { readonly type: string; readonly resource: string; readonly limits: LimitRangeItem };

/**
 * Without items there are no rows. An item with min for cpu and max for cpu and memory gives two
 * rows, cpu and memory.
 */
const getLimits = (items: readonly LimitRangeItem[] = []): readonly Limit[] =>
  items.flatMap((limits) => {
    const { type, min, max, default: byDefault, defaultRequest, maxLimitRequestRatio } = limits;
    // A resource may appear in just some of the bounds, so the names are gathered from all five,
    // and the set drops repeats.
    const resources = new Set(
      [min, max, byDefault, defaultRequest, maxLimitRequestRatio].flatMap((each) =>
        Object.keys(each ?? {}),
      ),
    );

    return [...resources].map((resource) => ({ type, resource, limits }));
  });

/**
 * The id is both the column's id and the field of the item it reads, so it must be spelled as in
 * the API.
 */
const getColumn = (
  id: "min" | "max" | "defaultRequest" | "default" | "maxLimitRequestRatio",
  header: string,
) => ({
  id,
  header,
  size: 100,
  renderValue: ({ resource, limits }: Limit) => limits[id]?.[resource] ?? "—",
});

const columns = [
  { id: "type", header: "Type", minSize: 88, renderValue: ({ type }: Limit) => type },
  { id: "resource", header: "Resource", renderValue: ({ resource }: Limit) => resource },
  getColumn("min", "Min"),
  getColumn("max", "Max"),
  getColumn("defaultRequest", "Default Request"),
  getColumn("default", "Default Limit"),
  getColumn("maxLimitRequestRatio", "Max Ratio"),
];

/**
 * A table of what containers, pods and claims of a namespace may ask for, and what they get that ask for
 * nothing.
 */
export const LimitsTable = ({ object }: { readonly object: LimitRange }) => (
  <DetailItemTable
    items={getLimits(object.spec.limits)}
    columns={columns}
    getRowId={({ type, resource }) => `${type}/${resource}`}
  />
);
