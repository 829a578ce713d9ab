/*
 * Declares the list and the details of namespaces from one kind bunch. Both take the status from
 * getStatus, and the details add conditions and the sections with quotas and limit ranges.
 */
import { type Namespace, namespaceKindBunch } from "#kube/kinds/namespace/namespace.ts";
import { openAddNamespaceDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn, StatusText } from "#resources/lists/page/status-text.tsx";
import { limitsSections } from "./limits-of-namespace.tsx";

/**
 * The dialog's opener is injected inside the callback, so declaring the list needs no container
 * yet.
 */
export const namespaceBunch = getKindList(namespaceKindBunch, {
  newObject: { openDialog: (di, tab) => di.inject(openAddNamespaceDialogInjectionToken)(tab) },
  columns: [
    ["Labels", 420, (namespace) => namespace.getLabels()],
    getStatusColumn((namespace: Namespace) => namespace.getStatus()),
  ],
});

/**
 * The kind is exported under two names, as table id and as table kind, which therefore hold one
 * value.
 */
export const {
  kind: namespaceTableId,
  kind: namespacesTableKind,
  columnInjectionToken: namespaceColumnInjectionToken,
  showTabBunch: showNamespacesTabBunch,
  showTabInjectionToken: showNamespacesTabInjectionToken,
  navigationTargetKind: namespacesNavigationTargetKind,
  navigateToInjectionToken: navigateToNamespacesInjectionToken,
} = namespaceBunch;

export const namespaceDetailsInjectable = getKindDetails(namespaceKindBunch, {
  firstRows: [["Status", ({ object }) => <StatusText status={object.getStatus()} />]],
  rows: [["Conditions", ({ object }) => toConditions(object.status?.conditions)]],
  sections: limitsSections,
});
