/*
 * Sets up the list of ResourceQuotas, with a way to open the dialog for a new one and a single
 * wide column for all limits.
 */
import {
  ResourceQuota,
  resourceQuotaStoreInjectionToken,
} from "#kube/kinds/resource-quota/resource-quota.ts";
import { openAddQuotaDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { resourceQuotasTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Each limit becomes a text of used and allowed amounts, such as "pods: 3/10", with 0 where no
 * usage is reported. A quota without a status gives an empty list.
 */
export const resourceQuotaBunch = getKindList({
  id: resourceQuotasTableKind,
  kindClass: ResourceQuota,
  storeInjectionToken: resourceQuotaStoreInjectionToken,
  newObject: { openDialog: (di, tab) => di.inject(openAddQuotaDialogInjectionToken)(tab) },
  columns: [
    [
      "Request and Limit",
      400,
      (quota) =>
        Object.entries(quota.status?.hard ?? {}).map(
          ([name, hard]) => `${name}: ${quota.status?.used?.[name] ?? 0}/${hard}`,
        ),
    ],
  ],
});

export const resourceQuotaTableId = resourceQuotaBunch.kind;
export const resourceQuotaColumnInjectionToken =
  resourceQuotaBunch.contributables.columnInjectionToken;
