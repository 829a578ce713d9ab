/*
 * Registers the list of secrets, with columns for the names of their keys and for the type as the
 * cluster states it, and opens the dialog for adding a secret.
 */
import { Secret, secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import { openAddSecretDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { secretsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const secretBunch = getKindList({
  id: secretsTableKind,
  kindClass: Secret,
  storeInjectionToken: secretStoreInjectionToken,
  newObject: { openDialog: (di, tab) => di.inject(openAddSecretDialogInjectionToken)(tab) },
  columns: [
    ["Keys", 260, (secret) => secret.getKeys()],
    ["Type", 260, (secret) => secret.type],
  ],
});

/**
 * Equal to the id the list was registered with.
 */
export const secretTableId = secretBunch.kind;
export const secretColumnInjectionToken = secretBunch.contributables.columnInjectionToken;
