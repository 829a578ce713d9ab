import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import { ResourceQuota } from "#kube/kinds/resource-quota/resource-quota.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { LineProgress } from "#ui/components/indicators/line-progress.tsx";

const getPercentage = (used: number, hard: number) =>
  Number((hard === 0 ? 100 : (used / hard) * 100).toFixed(2));

export const resourceQuotaDetailsInjectable = getKindDetails(ResourceQuota, {
  rows: [
    ["Scopes", ({ object }) => object.spec.scopes],
    [
      "Scope Selector",
      ({ object }) =>
        toBadges(
          object.spec.scopeSelector?.matchExpressions?.map(({ scopeName, operator, values = [] }) =>
            [scopeName, operator, values.join(", ")].filter(Boolean).join(" "),
          ),
        ),
    ],
  ],
  sections: [
    {
      title: "Quotas",
      orderNumber: 10,
      Component: ({ object: { status } }) =>
        Object.entries(status?.hard ?? {}).map(([name, hard]) => {
          const used = status?.used?.[name] ?? "0";
          const [usedNumber, hardNumber] = [quantityToNumber(used), quantityToNumber(hard)];

          return (
            <DrawerItem key={name} name={name}>
              {used} / {hard}
              {usedNumber !== undefined && hardNumber !== undefined && (
                <LineProgress
                  max={hardNumber}
                  value={usedNumber}
                  $tooltip={`Set: ${hard}. Usage: ${getPercentage(usedNumber, hardNumber)}%`}
                />
              )}
            </DrawerItem>
          );
        }),
    },
  ],
});
