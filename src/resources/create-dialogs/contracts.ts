import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { ClusterRoleBinding } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import type { RoleBinding } from "#kube/kinds/role-binding/role-binding.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";

// Dialogs that ask for what a new object needs, and create it in a cluster

/** Opens a dialog for the cluster of a tab: that of the tab in front, unless one is given. */
type OpenCreateDialog = (tab?: ClusterTab) => Promise<void>;

const getOpenToken = (id: string) => getServiceInjectionToken<OpenCreateDialog>(id);

export const openAddClusterRoleDialogInjectionToken = getOpenToken("open-add-cluster-role-dialog");
export const openAddNamespaceDialogInjectionToken = getOpenToken("open-add-namespace-dialog");
export const openAddQuotaDialogInjectionToken = getOpenToken("open-add-quota-dialog");
export const openAddRoleDialogInjectionToken = getOpenToken("open-add-role-dialog");
export const openAddSecretDialogInjectionToken = getOpenToken("open-add-secret-dialog");
export const openCreateServiceAccountDialogInjectionToken = getOpenToken(
  "open-create-service-account-dialog",
);

// The dialogs that bind users, groups and service accounts to roles

type Mode = { readonly mode: "create" | "edit" };

export type ClusterRoleBindingDialogParameters = ClusterTab &
  Mode & {
    /** The one to edit. */
    readonly clusterRoleBinding?: ClusterRoleBinding | undefined;
  };

export const openClusterRoleBindingDialogInjectionToken = getServiceInjectionToken<
  (parameters: ClusterRoleBindingDialogParameters) => void
>("open-cluster-role-binding-dialog");

export type RoleBindingDialogParameters = ClusterTab &
  Mode & {
    /** The one to edit. */
    readonly roleBinding?: RoleBinding | undefined;
  };

export const openRoleBindingDialogInjectionToken = getServiceInjectionToken<
  (parameters: RoleBindingDialogParameters) => void
>("open-role-binding-dialog");
