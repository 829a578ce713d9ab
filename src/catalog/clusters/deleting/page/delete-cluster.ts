/*
 * Deletes a cluster once the user has confirmed it: asks about open tabs, marks the cluster as
 * deleting, removes its context from the kubeconfig, closes the tabs and then deletes the cluster.
 * Failures of these last three steps are shown and logged here instead of being thrown, so a
 * caller can't tell them from success.
 */
import {
  closeTabsOfClusterInjectionToken,
  mayCloseTabsOfClusterInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { removeContextFromKubeconfigInjectable } from "#kube/kubeconfigs/contracts.ts";
import {
  requestClearClusterAsDeletingInjectionToken,
  requestDeleteClusterInjectionToken,
  requestSetClusterAsDeletingInjectionToken,
} from "#kube/kubeconfigs/deleting/contracts.ts";

/** Removes the context first: without it, the catalog has no such cluster. */
export const deleteClusterInjectable = make("delete-cluster", (di) => {
  // Takes the first notifier, if there is one. Without it, the calls below do nothing and the log
  // alone tells of the failure.
  const [showError] = di.injectMany(showErrorNotificationInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const removeContext = di.inject(removeContextFromKubeconfigInjectable);
  const deleteCluster = di.inject(requestDeleteClusterInjectionToken);

  return async ({
    clusterId,
    kubeConfigPath,
    contextName,
    newCurrentContext,
  }: {
    readonly clusterId: string;
    readonly kubeConfigPath: string;
    readonly contextName: string;
    readonly newCurrentContext: string | undefined;
  }): Promise<void> => {
    // Asked before anything changes, so a refusal leaves neither a mark to clear nor a changed
    // kubeconfig.
    if (!(await di.inject(mayCloseTabsOfClusterInjectionToken)(clusterId))) {
      return;
    }

    await di.inject(requestSetClusterAsDeletingInjectionToken)(clusterId);

    try {
      const removal = await removeContext(kubeConfigPath, contextName, { newCurrentContext });

      // A removal that fails comes back as a result and doesn't reach the catch. Tabs are closed
      // only after a success, so a kubeconfig that can't be written costs the user no open work.
      if (removal.isOk) {
        await di.inject(closeTabsOfClusterInjectionToken)(clusterId);
        await deleteCluster(clusterId);
      } else {
        showError?.(
          "Failed to remove the cluster context. Please check your kubeconfig file permissions.",
        );
        logError("Failed to remove the cluster context from kubeconfig:", removal.error);
      }
    } catch (error) {
      showError?.("Failed to delete cluster from Ostrel");
      logError("Failed to delete cluster after removing the context from kubeconfig", error);
    } finally {
      // Runs after success and failure alike, or the cluster would stay marked as deleting.
      await di.inject(requestClearClusterAsDeletingInjectionToken)(clusterId);
    }
  };
});
