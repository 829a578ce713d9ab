/*
 * Builds a list with a single entry, the .kube folder in the home directory, so a home of
 * /home/some-user gives /home/some-user/.kube. The migration in main puts the same path together
 * itself.
 */
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";

/** A kubeconfig file, or a folder of such files. */
export type SyncedKubeconfig = { readonly filePath: string };

export const defaultSyncedKubeconfigsInjectable = make(
  "default-synced-kubeconfigs",
  (di): readonly SyncedKubeconfig[] => {
    const joinPaths = di.inject(joinPathsInjectionToken);

    return [{ filePath: joinPaths(di.inject(homeDirectoryInjectionToken), ".kube") }];
  },
);
