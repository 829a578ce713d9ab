import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// Dialogs that share a cluster in a space, and end that

export type ClusterOfSpace = {
  readonly spaceName: string;
  readonly clusterId: string;
  readonly clusterName: string;
};

/** Asks for the name and the region of a new cluster, and then gives the command that installs its agent. */
export const openAddClusterDialogInjectionToken = getServiceInjectionToken<
  (spaceName: string) => void
>("open-add-cluster-to-space-dialog");

/** Gives the command again for a cluster whose agent isn't connected. */
export const openInstallCommandDialogInjectionToken = getServiceInjectionToken<
  (cluster: ClusterOfSpace) => Promise<void>
>("open-agent-install-command-dialog");

export const openRemoveClusterDialogInjectionToken = getServiceInjectionToken<
  (cluster: ClusterOfSpace & { readonly spaceTitle: string }) => void
>("open-remove-cluster-from-space-dialog");
