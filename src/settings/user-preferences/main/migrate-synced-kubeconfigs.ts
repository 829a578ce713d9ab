/*
 * Carries the kubeconfig paths that clusters name in their own store over into the list of synced
 * kubeconfigs. Folders and helpers are resolved at instantiation, so that run can work
 * synchronously on the file it is given. It reads the clusters, weighs each path against a growing
 * set of synced paths, and writes that set back beside the other preferences.
 */
import { isPlainObject } from "es-toolkit";
import {
  directoryForKubeConfigsInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import {
  getDirnameOfPathInjectionToken,
  homeDirectoryInjectionToken,
  isLogicalChildPathInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { pickField } from "#core/utilities/collections/records.ts";
import { isErrnoException } from "#core/utilities/errors/errors.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  pathExistsSyncInjectable,
  readJsonFileSyncInjectable,
} from "#storage/file-system/contracts.ts";
import { userPreferencesMigrationInjectionToken } from "../contracts.ts";

const toList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** Clusters used to name their kubeconfigs themselves. Now the user chooses which ones are watched. */
export const migrateSyncedKubeconfigsInjectable = getInjectable({
  id: "migrate-synced-kubeconfigs",
  injectionToken: userPreferencesMigrationInjectionToken,
  instantiate: async (di) => {
    const userDataFolder = await di.inject(directoryForUserDataInjectionToken);
    const storedKubeconfigsFolder = await di.inject(directoryForKubeConfigsInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken);
    const getDirname = di.inject(getDirnameOfPathInjectionToken);
    const isLogicalChildPath = di.inject(isLogicalChildPathInjectionToken);
    const readJsonFile = di.inject(readJsonFileSyncInjectable);
    const pathExists = di.inject(pathExistsSyncInjectable);
    const logInfo = di.inject(logInfoInjectionToken);
    const defaultFolder = joinPaths(di.inject(homeDirectoryInjectionToken), ".kube");

    // Gives the reason for the log, or nothing if the path is to be added. The disk is asked last,
    // once the comparisons of paths have let the path through.
    const getReasonToSkip = (path: string, syncedPaths: ReadonlySet<string>) => {
      const folder = getDirname(path);

      if (folder === storedKubeconfigsFolder) {
        return "kubeConfigPath is under the stored KubeConfig folder";
      }

      if (syncedPaths.has(path) || syncedPaths.has(folder)) {
        return "kubeConfigPath is already being synced";
      }

      if (isLogicalChildPath(joinPaths(userDataFolder, "extension_data"), path)) {
        return "kubeConfigPath is placed under an extension_data folder";
      }

      return pathExists(path) ? undefined : "kubeConfigPath no longer exists";
    };

    /** Gives nothing where no clusters were ever stored. */
    const readClusters = () => {
      const store = readJsonFile(joinPaths(userDataFolder, "ostrel-cluster-store.json"));

      if (store.isOk) {
        return toList(pickField("clusters")(store.value));
      }

      // A store that was never written is no failure. Any other error, such as JSON that breaks
      // off, is thrown below, so the migration fails and is tried again at a later start.
      if (isErrnoException(store.error) && store.error.code === "ENOENT") {
        return undefined;
      }

      throw store.error;
    };

    return {
      version: "5.0.3-beta.1",
      run: (file) => {
        const clusters = readClusters();

        // An empty list passes this check, and then the default folder is still written as an
        // entry.
        if (!clusters) {
          return;
        }

        const stored = file.get("preferences");
        const preferences = isPlainObject(stored) ? stored : {};
        // A set drops duplicates and keeps the order: stored entries, then the default folder,
        // then paths of clusters. With /own stored and /clusters/a accepted, the result is /own,
        // /home/some-user/.kube, /clusters/a.
        const syncedPaths = new Set([
          ...toList(preferences.syncKubeconfigEntries).map(pickField("filePath")).filter(isString),
          defaultFolder,
        ]);

        for (const cluster of clusters) {
          const path = pickField("kubeConfigPath")(cluster);
          const id = pickField("id")(cluster);

          if (!isString(path) || path === "") {
            continue;
          }

          const reason = getReasonToSkip(path, syncedPaths);

          if (reason) {
            logInfo(`Skipping ${id} because ${reason}`);
          } else {
            logInfo(`Adding ${path} from ${id} to sync paths`);
            // Added at once, so a later cluster with the same path is skipped as already synced.
            syncedPaths.add(path);
          }
        }

        logInfo("Final list of synced paths", [...syncedPaths]);
        // The whole object is written, so the spread is what keeps the other preferences.
        file.set("preferences", {
          ...preferences,
          syncKubeconfigEntries: Array.from(syncedPaths, (filePath) => ({ filePath })),
        });
      },
    };
  },
});
