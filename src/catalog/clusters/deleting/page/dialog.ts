/*
 * Keeps the state of the delete dialog and does its work. The opener looks up the cluster, reads
 * the contexts of its kubeconfig and fills the box, which opens the dialog. The deletion takes the
 * box's value with the user's choices, removes the context, deletes the cluster and empties the
 * box again.
 */
import { observable, runInAction } from "mobx";
import { openDeleteClusterDialogInjectionToken } from "#catalog/clusters/contracts.ts";
import { directoryForKubeConfigsInjectionToken } from "#core/application-paths/contracts.ts";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import {
  requestClearClusterAsDeletingInjectionToken,
  requestDeleteClusterInjectionToken,
  requestSetClusterAsDeletingInjectionToken,
} from "#kube/clusters/deleting/contracts.ts";
import {
  readKubeconfigContextsInjectable,
  removeContextFromKubeconfigInjectable,
} from "#kube/kubeconfigs/contracts.ts";

/** What the dialog is about, and what the user has chosen in it so far. */
export type Deletion = {
  readonly clusterId: string;
  readonly kubeConfigPath: string;
  readonly contextName: string;
  /** Whether the kubeconfig was pasted, and so belongs to the application. */
  readonly isInternal: boolean;
  /**
   * Whether the kubeconfig named this context as its current one when the dialog was opened. Later
   * changes to the file don't show here.
   */
  readonly isCurrent: boolean;
  /**
   * The names in the kubeconfig without the one to be deleted, so empty when that is the last.
   */
  readonly otherContexts: readonly string[];
  /** Empty while none is chosen. */
  readonly newCurrentContext: string;
  /**
   * Also decides whether newCurrentContext counts: a name chosen before the switch was hidden is
   * ignored.
   */
  readonly showContextSwitch: boolean;
};

export const deletionInjectable = getInjectable({
  id: "cluster-deletion-in-dialog",
  // Shallow, so the deletion is kept as a plain object. A change has to set a new object, since
  // writing to a field would notify nobody.
  instantiate: () => observable.box<Deletion | undefined>(undefined, { deep: false }),
});

export const openDeleteClusterDialogInjectable = getInjectable({
  id: "open-delete-cluster-dialog",
  injectionToken: openDeleteClusterDialogInjectionToken,
  instantiate: (di) => async (clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId).get();

    // A cluster that is already gone opens no dialog and shows no error.
    if (!cluster) {
      return;
    }

    const { kubeConfigPath, contextName } = cluster;
    const contexts = await di.inject(readKubeconfigContextsInjectable)(kubeConfigPath);

    // Without the contexts, the dialog couldn't warn correctly or offer a replacement, so it stays
    // closed.
    if (!contexts.isOk) {
      const [showError] = di.injectMany(showErrorNotificationInjectionToken);
      showError?.(`The kubeconfig ${kubeConfigPath} can't be read.`);
      di.inject(logErrorInjectionToken)(
        "Failed to read the contexts of a kubeconfig",
        contexts.error,
      );

      return;
    }

    const ownFolder = await di.inject(directoryForKubeConfigsInjectionToken);
    const isCurrent = contexts.value.current === contextName;

    // With contexts "a" and "b" and "a" current, deleting "a" gives isCurrent true, otherContexts
    // ["b"] and a shown switch. Deleting "b" gives false, ["a"] and a hidden one. An action is
    // needed here, as the awaits above have left any earlier one.
    runInAction(() =>
      di.inject(deletionInjectable).set({
        clusterId,
        kubeConfigPath,
        contextName,
        isInternal: di.inject(isLogicalChildPathInjectionToken)(ownFolder, kubeConfigPath),
        isCurrent,
        otherContexts: contexts.value.names.filter((name) => name !== contextName),
        newCurrentContext: "",
        showContextSwitch: isCurrent,
      }),
    );
  },
});

/** Removes the context first: without it, the catalog has no such cluster. */
export const deleteClusterInjectable = getInjectable({
  id: "delete-cluster-of-dialog",
  instantiate: (di) => {
    const deletion = di.inject(deletionInjectable);
    const logError = di.inject(logErrorInjectionToken);

    // Tells every registered notifier, and does nothing where there is none.
    const tell = (message: string) =>
      di.injectMany(showErrorNotificationInjectionToken).forEach((showError) => {
        showError(message);
      });

    return async ({
      clusterId,
      kubeConfigPath,
      contextName,
      newCurrentContext,
      showContextSwitch,
    }: Deletion): Promise<void> => {
      await di.inject(requestSetClusterAsDeletingInjectionToken)(clusterId);

      try {
        // A new current context is passed on only if the switch is shown and a name chosen. With
        // "b" chosen and the switch hidden again, the options are empty.
        const removal = await di.inject(removeContextFromKubeconfigInjectable)(
          kubeConfigPath,
          contextName,
          showContextSwitch && newCurrentContext ? { newCurrentContext } : {},
        );

        // The return still goes through the finally block, so the mark is cleared and the dialog
        // closed. The cluster itself isn't deleted while its context remains.
        if (!removal.isOk) {
          tell(
            "Failed to remove the cluster context. Please check your kubeconfig file permissions.",
          );
          logError("Failed to remove the cluster context from kubeconfig:", removal.error);

          return;
        }

        await di.inject(requestDeleteClusterInjectionToken)(clusterId);
      } catch (error) {
        tell("Failed to delete cluster from Ostrel");
        logError("Failed to delete cluster after removing the context from kubeconfig", error);
      } finally {
        await di.inject(requestClearClusterAsDeletingInjectionToken)(clusterId);
        // Closes the dialog after a failure too. Another try starts from the opener, which reads
        // the kubeconfig anew.
        runInAction(() => deletion.set(undefined));
      }
    };
  },
});
