/*
 * Defines the service account list from its class, store and table kind, with a column that counts
 * the secrets listed on each account. The bunch that comes back also supplies the table id and the
 * column token exported below.
 */
import {
  ServiceAccount,
  serviceAccountStoreInjectionToken,
} from "#kube/kinds/service-account/service-account.ts";
import { openCreateServiceAccountDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { serviceAccountsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const serviceAccountBunch = getKindList({
  id: serviceAccountsTableKind,
  kindClass: ServiceAccount,
  storeInjectionToken: serviceAccountStoreInjectionToken,
  newObject: {
    // The dialog opener is resolved from the container when it is called, then receives the tab it
    // should open for.
    openDialog: (di, tab) => di.inject(openCreateServiceAccountDialogInjectionToken)(tab),
  },
  columns: [["Secrets", 80, (account) => account.getSecrets().length]],
});

/**
 * Same value as the id passed in above, read back from the bunch.
 */
export const serviceAccountTableId = serviceAccountBunch.kind;
export const serviceAccountColumnInjectionToken =
  serviceAccountBunch.contributables.columnInjectionToken;
