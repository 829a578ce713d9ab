/*
 * Gathers what the user must know before a cluster is deleted, and opens the modal with it. The
 * cluster gives the path and the context name, and the kubeconfig is read on each opening for its
 * contexts. A cluster that is gone ends it silently, an unreadable kubeconfig with an error.
 */
import { openDeleteClusterDialogInjectionToken } from "#catalog/clusters/contracts.ts";
import { directoryForKubeConfigsInjectionToken } from "#core/application-paths/contracts.ts";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { readKubeconfigContextsInjectable } from "#kube/kubeconfigs/contracts.ts";
import { getModalOpenerInjectable } from "#ui/components/modal-stack/contracts.ts";
import { deleteClusterModalKind } from "./dialog.tsx";

export const openDeleteClusterModalInjectable = getModalOpenerInjectable(deleteClusterModalKind);

export const openDeleteClusterDialogInjectable = provide(
  openDeleteClusterDialogInjectionToken,
  (di) => async (clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId).get();

    if (!cluster) {
      return;
    }

    const { kubeConfigPath, contextName } = cluster;
    const contexts = await di.inject(readKubeconfigContextsInjectable)(kubeConfigPath);

    if (!contexts.isOk) {
      // Only the first notifier is used, and its absence is no error. The cause goes to the log,
      // as the notification names just the path.
      const [showError] = di.injectMany(showErrorNotificationInjectionToken);
      showError?.(`The kubeconfig ${kubeConfigPath} can't be read.`);
      di.inject(logErrorInjectionToken)("Failed to read a kubeconfig's contexts", contexts.error);

      return;
    }

    const { names, current } = contexts.value;
    const ownFolder = await di.inject(directoryForKubeConfigsInjectionToken);

    // A kubeconfig counts as internal if it lies in the application's own folder for them. With
    // names "a" and "b" and current "a", deleting "a" passes isCurrent true and otherContexts
    // ["b"].
    await di.inject(openDeleteClusterModalInjectable)({
      clusterId,
      kubeConfigPath,
      contextName,
      isInternal: di.inject(isLogicalChildPathInjectionToken)(ownFolder, kubeConfigPath),
      isCurrent: current === contextName,
      otherContexts: names.filter((name) => name !== contextName),
    });
  },
);
