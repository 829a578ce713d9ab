/*
 * Declares the list of namespaces, with their labels and status, from the table kind, class and
 * store. New namespaces are made in a dialog of their own, whose opener is injected only when it
 * is called for, and which gets the tab.
 */
import { Namespace, namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { openAddNamespaceDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { namespacesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const namespaceBunch = getKindList({
  id: namespacesTableKind,
  kindClass: Namespace,
  storeInjectionToken: namespaceStoreInjectionToken,
  newObject: { openDialog: (di, tab) => di.inject(openAddNamespaceDialogInjectionToken)(tab) },
  columns: [
    ["Labels", 420, (namespace) => namespace.getLabels()],
    getStatusColumn((namespace: Namespace) => namespace.getStatus()),
  ],
});

export const namespaceTableId = namespaceBunch.kind;
export const namespaceColumnInjectionToken = namespaceBunch.contributables.columnInjectionToken;
