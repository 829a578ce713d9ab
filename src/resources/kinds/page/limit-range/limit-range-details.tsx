import type { LimitRangeItem } from "kubernetes-types/core/v1.d.ts";
import { LimitRange } from "#kube/kinds/limit-range/limit-range.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

type Limit = { readonly type: string; readonly resource: string; readonly limits: LimitRangeItem };

const getLimits = (items: readonly LimitRangeItem[] = []): readonly Limit[] =>
  items.flatMap((limits) => {
    const { type, min, max, default: byDefault, defaultRequest, maxLimitRequestRatio } = limits;
    const resources = new Set(
      [min, max, byDefault, defaultRequest, maxLimitRequestRatio].flatMap((each) =>
        Object.keys(each ?? {}),
      ),
    );

    return [...resources].map((resource) => ({ type, resource, limits }));
  });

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
  { id: "type", header: "Type", renderValue: ({ type }: Limit) => type },
  { id: "resource", header: "Resource", renderValue: ({ resource }: Limit) => resource },
  getColumn("min", "Min"),
  getColumn("max", "Max"),
  getColumn("defaultRequest", "Default Request"),
  getColumn("default", "Default Limit"),
  getColumn("maxLimitRequestRatio", "Max Ratio"),
];

export const limitRangeDetailsInjectable = getKindDetails(LimitRange, {
  sections: [
    {
      title: "Limits",
      orderNumber: 10,
      Component: ({ object }) => (
        <DetailItemTable
          items={getLimits(object.spec.limits)}
          columns={columns}
          getRowId={({ type, resource }) => `${type}/${resource}`}
        />
      ),
    },
  ],
});
