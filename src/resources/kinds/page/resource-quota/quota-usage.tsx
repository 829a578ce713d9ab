/*
 * Shows a row for each limit in the status of a quota, with a progress bar where both amounts can
 * be read as numbers.
 */
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import type { ResourceQuota } from "#kube/kinds/resource-quota/resource-quota.ts";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { LineProgress } from "#ui/components/indicators/line-progress.tsx";

/**
 * A limit of 0 counts as full, which avoids dividing by zero. One of three gives 33.33, and Number
 * turns "50.00" into 50.
 */
const getPercentage = (used: number, hard: number) =>
  Number((hard === 0 ? 100 : (used / hard) * 100).toFixed(2));

/** How much of each resource is taken of what a quota allows. */
export const QuotaUsage = ({ object: { status } }: { readonly object: ResourceQuota }) =>
  Object.entries(status?.hard ?? {}).map(([name, hard]) => {
    // A resource with no reported usage counts as unused.
    const used = status?.used?.[name] ?? "0";
    // If either is undefined, the texts still show but the bar is left out.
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
  });
