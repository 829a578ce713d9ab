/*
 * Declares how to open the two binding dialogs, so that callers need not import the dialogs
 * themselves. A caller passes the tab, a mode and, for editing, the binding, and gets nothing
 * back.
 */
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ClusterRoleBinding } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import type { RoleBinding } from "#kube/kinds/role-binding/role-binding.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";

// The dialogs that bind users, groups and service accounts to roles

type Mode = { readonly mode: "create" | "edit" };

export type ClusterRoleBindingDialogParameters = ClusterTab &
  Mode & {
    /** The one to edit. */
    readonly clusterRoleBinding?: ClusterRoleBinding | undefined;
  };

/**
 * With zero-or-one there may be no implementation, so whoever injects this has to be ready for
 * that.
 */
export const openClusterRoleBindingDialogInjectionToken = getInjectionToken2<
  () => (parameters: ClusterRoleBindingDialogParameters) => void
>({ id: "open-cluster-role-binding-dialog", cardinality: "zero-or-one" })();

export type RoleBindingDialogParameters = ClusterTab &
  Mode & {
    /** The one to edit. */
    readonly roleBinding?: RoleBinding | undefined;
  };

export const openRoleBindingDialogInjectionToken = getInjectionToken2<
  () => (parameters: RoleBindingDialogParameters) => void
>({ id: "open-role-binding-dialog", cardinality: "zero-or-one" })();
